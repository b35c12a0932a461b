// Moving the game to another phone: the old one shows a code, which is typed on the new one.
#pragma once

#include <string>

#include "ui/on_close_callback_dialog.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class InputField;

// Asks which phone this is.
class LinkDeviceDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

 private:
  void OldDevice();
  void GenerateTicketEnded(const std::string& ticket);
  void NewDevice();

  std::string _ticket;
  bool _newDevice = false, _ticketFailed = false;
};

// Shows the code and how long it holds.
class LinkDeviceShowPinDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;
  // Called right after it was shown.
  void ShowTicket(const std::string& ticket);

  engine::Link<engine::Label> TicketText, TimeLeftText;

 private:
  int64_t _end = 0;  // milliseconds of the device's clock
};

// Takes the code, and the account with it. Says which game on this phone has to go for it.
class LinkDeviceEnterPinDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;

  engine::Link<InputField> PinField;
  engine::Link<engine::Label> MessageText;

 private:
  enum class State { Typing, Waiting, Linked, Failed };
  void LinkWithEnteredDevice();
  void LoginEnded(bool linked);

  State _state = State::Typing;
  std::string _device;  // its id, which is another one once the account has changed
};

// How it has ended. `isBack`: the player was with the other account, which the server then denied.
class LinkDeviceResultDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  static void Show(bool linked, bool isBack = false);

  engine::Link<engine::Label> MessageText;
};

}  // namespace game
