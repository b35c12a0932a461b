#include "cash/wallet_dialogs.h"

#include "cash/cash_comfig_help.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/string_extensions.h"
#include "ui/dialog_manager.h"
#include "ui/input_field.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<WalletDialog> registeredWallet{"WalletDialog"};
const engine::Register<PayPalDialog> registeredAccount{"PayPalDialog"};
const engine::Register<PayPalResultDialog> registeredResult{"PayPalResultDialog"};
}  // namespace

void WalletDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("titleExplainText", titleExplainText);
  fields("moneyText", moneyText);
  fields("withdrawExplainText", withdrawExplainText);
  fields("getCashExplainText", getCashExplainText);
  fields("ButtonText", ButtonText);
  fields("withdrawExplain", withdrawExplain);
  fields("getCashExplain", getCashExplain);
  fields.Action("OnButtonClick", [this] { OnButtonClick(); });
}

void WalletDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  constexpr int needed = CashComfigHelp::WithDrawMoney;
  _canWithdraw = CashComfigHelp::Cash >= needed;
  moneyText->SetText("$ " + std::to_string(needed / 100));
  withdrawExplain->SetActive(_canWithdraw);
  getCashExplain->SetActive(!_canWithdraw);
  const std::string amount = CashComfigHelp::FormatDollars(needed);
  if (_canWithdraw) {
    titleExplainText->SetTerm("WalletExplainWithdraw");
    withdrawExplainText->SetText(engine::Format(engine::Term("WalletExplainPayPal"), amount));
    ButtonText->SetTerm("WalletExplainPayPalButton");
  } else {
    titleExplainText->SetTerm("WalletExplainGotIt");
    getCashExplainText->SetText(engine::Format(engine::Term("WalletExplainGetCash"), amount));
    ButtonText->SetTerm("WalletExplainGetCashButton");
  }
}

void WalletDialog::OnButtonClick() {
  Close();
  if (_canWithdraw) DialogManager::Instance()->ShowDialog("PayPalDialog");
}

void PayPalDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("input", input);
  fields.Action("OnButtonClick", [this] { OnButtonClick(); });
}

void PayPalDialog::OnButtonClick() {
  const std::string account(StringExtensions::Trim(input->Text()));  // some keyboards append a space
  if (!RegexLib::IsEmail(account)) {
    ToastManager::ShowTerm("Error_InvalidEmail", {0, 2.5f, 0});  // above the input field
    return input->Open();
  }
  Close();
  CashComfigHelp::OnWithdraw(account);
}

void PayPalResultDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnButtonClick", [this] { Close(); });
}

}  // namespace game
