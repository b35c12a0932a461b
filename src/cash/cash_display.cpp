#include "cash/cash_display.h"

#include "cash/cash_comfig_help.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/routine.h"
#include "engine/texts.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<CashDisplay> registered{"CashDisplay"};
const engine::Register<NextRewardHintDisplay> registeredHint{"NextRewardHintDisplay"};
const engine::Register<CheakLiftForSever> registeredLives{"CheakLiftForSever"};

engine::Routine PollLives() {
  while (CashComfigHelp::IsCash) {
    CashComfigHelp::OnQueryStrength();
    co_await engine::Seconds(10);
  }
}

}  // namespace

void CashDisplay::Describe(engine::Fields& fields) {
  MapCoinsDisplay::Describe(fields);
  fields.Action("OnCashButtonClick", [] { DialogManager::Instance()->ShowDialog("WalletDialog"); });
}

int CashDisplay::Amount() const { return CashComfigHelp::Cash; }

std::string CashDisplay::AmountText(int amount) const { return CashComfigHelp::FormatDollars(amount); }

void NextRewardHintDisplay::Describe(engine::Fields& fields) { fields("hintText", hintText); }

void NextRewardHintDisplay::OnStart() {
  CashComfigHelp::RewardChanged->Subscribe(*this, [this] { Show(); });
  Show();
}

void NextRewardHintDisplay::Show() {
  const int level = CashComfigHelp::NextCashLevel();
  Host().SetActive(level > 0);
  hintText->SetText(engine::Format(engine::Term("NextRewardHintText"), level));
}

void CheakLiftForSever::OnStart() { StartRoutine(PollLives()); }

}  // namespace game
