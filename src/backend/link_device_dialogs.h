// Dialogs for moving the game to another phone. The old phone shows a code, which the player enters on the
// new one.
#pragma once

#include <string>

#include "ui/on_close_callback_dialog.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class InputField;

// Asks whether this is the old or the new phone.
class LinkDeviceDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

 private:
  void OldDevice();
  void OnTicketGenerated(const std::string& ticket);
  void NewDevice();

  std::string _ticket;
  bool _newDevice = false, _ticketFailed = false;
};

// Shows the code and how long it is valid.
class LinkDeviceShowPinDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;
  // Sets the code to show. Called right after the dialog has been opened.
  void ShowTicket(const std::string& ticket);

  engine::Link<engine::Label> TicketText, TimeLeftText;

 private:
  int64_t _end = 0;  // when the code expires, in Unix milliseconds
};

// Asks for the code shown on the old phone, and switches to that phone's account. Warns the player that this
// replaces the progress on this phone.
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
  void OnLoginCompleted(bool linked);

  State _state = State::Typing;
  std::string _previousDeviceId;  // device id before the login; it changes with the account
};

// Shows whether the phone was linked. `hasSwitchedBack`: the server has rejected the other account, so the
// phone has returned to the previous one.
class LinkDeviceResultDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  static void Show(bool linked, bool hasSwitchedBack = false);

  engine::Link<engine::Label> MessageText;
};

}  // namespace game
