// How earned money reaches the player.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class InputField;

// What can be withdrawn, and what is still needed for it.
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

// Asks for the account that it goes to.
class PayPalDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  engine::Link<InputField> input;
};

// It was sent.
class PayPalResultDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
