// Dialogs for withdrawing earned money.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class InputField;

// Shows the amount of a withdrawal, and whether the balance is high enough for it.
class WalletDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;

  engine::Link<engine::Label> titleExplainText, moneyText, withdrawExplainText, getCashExplainText,
      ButtonText;
  engine::Link<engine::Node> withdrawExplain, getCashExplain;

 private:
  void OnButtonClick();
  bool _canWithdraw = false;
};

// Asks for the PayPal account that receives the money.
class PayPalDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  engine::Link<InputField> input;

 private:
  void OnButtonClick();
};

// Confirms that the withdrawal was accepted.
class PayPalResultDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
