#include "backend/link_device_dialogs.h"

#include <algorithm>

#include "backend/account_commands.h"
#include "backend/backend_caller.h"
#include "backend/game_reloader.h"
#include "backend/sync_full_command.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "shell/string_extensions.h"
#include "shell/string_format_utils.h"
#include "ui/dialog_manager.h"
#include "ui/input_field.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<LinkDeviceDialog> registeredChoice{"LinkDeviceDialog"};
const engine::Register<LinkDeviceShowPinDialog> registeredShowPin{"LinkDeviceShowPinDialog"};
const engine::Register<LinkDeviceEnterPinDialog> registeredEnterPin{"LinkDeviceEnterPinDialog"};
const engine::Register<LinkDeviceResultDialog> registeredResult{"LinkDeviceResultDialog"};

constexpr int TicketValidSeconds = 600;

void OpenPinDialog(const std::string& ticket) {
  auto* dialog = DialogManager::Instance()->ShowDialog<LinkDeviceShowPinDialog>("LinkDeviceShowPinDialog");
  if (dialog) dialog->ShowTicket(ticket);
}

}  // namespace

// --- Choice: old or new phone ---

void LinkDeviceDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OldDevice", [this] { OldDevice(); });
  fields.Action("NewDevice", [this] { NewDevice(); });
}

// Called when the player says that this is the old phone. Requests the code for the new one, which the server
// calls a ticket.
void LinkDeviceDialog::OldDevice() {
  DisableColliders();
  TessarySceneManager::ShowLoading(LoadingType::Default);
  BackendCaller::Send<LinkDeviceGenerateTicketCommand>(
      [self = engine::Ref(*this)](const std::string& ticket) {
        TessarySceneManager::HideLoading();
        if (self) self->OnTicketGenerated(ticket);
      });
}

void LinkDeviceDialog::OnTicketGenerated(const std::string& ticket) {
  _ticket = ticket;
  _ticketFailed = ticket.empty();
  CloseWhenInFront();
}

void LinkDeviceDialog::NewDevice() {
  _newDevice = true;
  Close();
}

void LinkDeviceDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_ticketFailed)
    LinkDeviceResultDialog::Show(false);
  else if (!_ticket.empty())
    OpenPinDialog(_ticket);
  else if (_newDevice)
    DialogManager::Instance()->ShowDialog("LinkDeviceEnterPinDialog");
}

// --- Old phone ---

void LinkDeviceShowPinDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("TicketText", TicketText);
  fields("TimeLeftText", TimeLeftText);
}

void LinkDeviceShowPinDialog::ShowTicket(const std::string& ticket) {
  _end = engine::Clock::Current().UtcMilliseconds() + TicketValidSeconds * 1000;
  TicketText->SetPlain(ticket);
}

void LinkDeviceShowPinDialog::OnFrame() {
  const int64_t left = (_end - engine::Clock::Current().UtcMilliseconds()) / 1000;
  TimeLeftText->SetText(
      StringFormatUtils::FormatSeconds(int(std::clamp<int64_t>(left, 0, TicketValidSeconds))));
  TimeLeftText->Host().Parent()->SetActive(left > 0);
}

// --- New phone ---

void LinkDeviceEnterPinDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("PinField", PinField);
  fields("MessageText", MessageText);
  fields.Action("LinkWithEnteredDevice", [this] { LinkWithEnteredDevice(); });
}

void LinkDeviceEnterPinDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  const int levelsWon = LevelHelper::Instance()->GetHighestLevelUserWon();
  if (levelsWon == 0) return;
  const std::string& warning = engine::Term("Dialog_LinkDeviceEnterPinDialog_ReplacesMessage");
  MessageText->SetText(engine::Format(warning, levelsWon + 1));
}

void LinkDeviceEnterPinDialog::LinkWithEnteredDevice() {
  if (_state != State::Typing) return;
  _state = State::Waiting;
  _previousDeviceId = UserIdHelper::Instance()->DeviceId;
  DisableColliders();
  TessarySceneManager::ShowLoading(LoadingType::Default);
  const auto onEnd = [self = engine::Ref(*this)](bool linked) {
    TessarySceneManager::HideLoading();
    if (self) self->OnLoginCompleted(linked);
  };
  const std::string ticket(StringExtensions::Trim(PinField->Text()));  // some keyboards append a space
  // The login replaces the progress on this phone, so the server has to have all of it first.
  SyncFullCommand::SendAllProgress([onEnd, ticket](bool isConfirmed) {
    if (isConfirmed)
      BackendCaller::Send<LinkDeviceLoginCommand>(ticket, onEnd);
    else
      onEnd(false);
  });
}

void LinkDeviceEnterPinDialog::OnLoginCompleted(bool linked) {
  _state = linked ? State::Linked : State::Failed;
  CloseWhenInFront();
}

void LinkDeviceEnterPinDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  const bool hasSwitchedBack = UserIdHelper::Instance()->DeviceId != _previousDeviceId;
  if (_state == State::Linked || _state == State::Failed)
    LinkDeviceResultDialog::Show(_state == State::Linked, hasSwitchedBack);
}

// --- Result ---

void LinkDeviceResultDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("MessageText", MessageText);
}

// Shows whether the devices were linked. If the account was switched or the map is outdated, the map is
// reloaded when the dialog closes. `hasSwitchedBack`: whether the game has returned to the old account.
void LinkDeviceResultDialog::Show(bool linked, bool hasSwitchedBack) {
  auto* dialog = DialogManager::Instance()->ShowDialog<LinkDeviceResultDialog>("LinkDeviceResultDialog");
  if (!dialog) return;
  dialog->MessageText->SetText(engine::Term(linked ? "Dialog_LinkDeviceResultDialog_LinkedMessage"
                                                   : "Dialog_LinkDeviceResultDialog_FailedMessage"));
  if (linked || hasSwitchedBack || GameReloader::IsMapOutdated())
    dialog->SetOnDialogClosedCallback([] { TessarySceneManager::Load(Scenes::Map); });
}

}  // namespace game
