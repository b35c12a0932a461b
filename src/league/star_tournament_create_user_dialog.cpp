#include "league/star_tournament_create_user_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "social/name_input.h"
#include "social/nickname_commands.h"
#include "social/social_helper.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<StarTournamentCreateUserDialog> registered{"StarTournamentCreateUserDialog"};

void StoreNickname(const std::string& name) {
  EventSender::SendNickEvent(name, EventSender::NicknamePurpose::StarTournament);
  UserIdHelper::Instance()->UpdateNickName(name);
  SocialHelper::RefreshUser();
}

}  // namespace

void StarTournamentCreateUserDialog::Describe(engine::Fields& fields) {
  OnCloseCallbackDialog::Describe(fields);
  fields("NickInputField", NickInputField);
  fields.Action("PostNick", [this] { PostNick(); });
}

void StarTournamentCreateUserDialog::PlayedIn() { NickInputField->Open(); }

void StarTournamentCreateUserDialog::PostNick() {
  if (!NetworkHelper::IsThereConnection()) {
    ToastManager::ShowTerm("Error_Connection");
    return Close();
  }
  if (!NickInputField->Validate()) return;
  DisableColliders();
  NickInputField->EnableInput(false);
  const std::string name = NickInputField->Name();
  BackendCaller::Send<CreateSocialUserCommand>(name, [dialog = engine::Ref(this), name](int error) {
    if (error == 0) engine::RunGuarded("PostNick", [&] { StoreNickname(name); });
    if (dialog) dialog->OnCommandResponse(error);
  });
}

void StarTournamentCreateUserDialog::OnCommandResponse(int error) {
  _shouldShowInfo = error == 0;
  if (_shouldShowInfo) return CloseWhenInFront();
  EnableColliders();
  NickInputField->EnableInput(true);
  NickInputField->Open();  // the server may have rejected the nickname
  ToastManager::ShowTerm("Error_Connection");
}

void StarTournamentCreateUserDialog::OnDialogClosed() {
  if (_shouldShowInfo) {
    if (auto* info = DialogManager::Instance()->ShowDialog<OnCloseCallbackDialog>("StarTournamentInfoDialog"))
      info->SetOnDialogClosedCallback(TakeCallback());
  }
  OnCloseCallbackDialog::OnDialogClosed();
}

}  // namespace game
