#include "league/cl_enterence_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "backend/progress_commands.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "league/champions_league_helper.h"
#include "league/cl_commands.h"
#include "map/map_manager.h"
#include "shell/camera_helper.h"
#include "social/name_input.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<CLEnterenceDialog> registered{"CLEnterenceDialog"};

engine::PerRun<engine::Ref<CLEnterenceDialog>> openDialog;

constexpr float AboveScreen = 11, BounceHeight = 1.5f;

// Called when the player has entered the league, even if the dialog has been closed.
void OnEntered(const std::string& nickname, const wire::ClJoinResponseMessage& response) {
  ChampionsLeagueHelper::Instance()->JoinChampionsLeague(response.leaderboard);
  if (MapManager* map = MapManager::Instance()) map->ShouldShowChampionsLeague();  // changes its picture
  if (!nickname.empty()) EventSender::SendNickEvent(nickname, EventSender::NicknamePurpose::ChampionsLeague);
  CommandList commands;
  ChampionsLeagueHelper::AddStatusCommand(commands);
  BackendCaller::Send(std::move(commands));
}

}  // namespace

void CLEnterenceDialog::Describe(engine::Fields& fields) {
  FullscreenDialog::Describe(fields);
  fields("BlackBackground", BlackBackground);
  fields("LoadingIcon", LoadingIcon);
  fields("CloseButton", CloseButton);
  fields("CreateNicknameDialog", CreateNicknameDialog);
  fields("NickInputField", NickInputField);
  fields.Action("OnEnterClicked", [this] { OnEnterClicked(); });
  fields.Action("OnNicknameButtonClick", [this] { OnNicknameButtonClick(); });
}

bool CLEnterenceDialog::IsOpen() { return bool(*openDialog); }

void CLEnterenceDialog::DialogCreated() {
  FullscreenDialog::DialogCreated();
  openDialog = this;
}

void CLEnterenceDialog::OnDialogClosed() {
  openDialog = nullptr;
  if (_onComplete) _onComplete();
  FullscreenDialog::OnDialogClosed();
}

// --- Joining the league ---

void CLEnterenceDialog::Join(const std::string& nickname) {
  SetWaiting(true);
  CommandList commands;
  commands.Add<SyncLevelCommand>();  // the server may not know yet that the last level has been won
  commands.Add<CLJoinCommand>(nickname, [dialog = engine::Ref(this), nickname](const auto* response) {
    using enum wire::ClJoinStatusType;
    const auto status = response ? response->status : FAILED;
    const bool hasEntered =
        status == SUCCESS && engine::RunGuarded("CLEnterenceDialog", [&] { OnEntered(nickname, *response); });
    if (!dialog) return;
    dialog->SetWaiting(false);
    if (hasEntered)
      dialog->CloseWhenInFront();
    else if (status == NO_NICKNAME)
      dialog->ShowNicknamePanel();
    else
      dialog->ShowFailure();
  });
  BackendCaller::Send(std::move(commands));
}

void CLEnterenceDialog::SetWaiting(bool wait) {
  const bool hasPanel = CreateNicknameDialog->ActiveSelf();
  BlackBackground->SetActive(wait || hasPanel);
  LoadingIcon->SetActive(wait && !hasPanel);
  if (hasPanel) NickInputField->EnableInput(!wait);
}

void CLEnterenceDialog::ShowFailure() {
  ToastManager::ShowTerm("Error_Connection");
  CloseButton->SetActive(true);
}

// --- The nickname ---

// Called when the server requires a nickname. If the panel is already open, the server has rejected the
// nickname that was entered there.
void CLEnterenceDialog::ShowNicknamePanel() {
  engine::Node& panel = *CreateNicknameDialog;
  const bool wasRejected = panel.ActiveSelf();
  if (wasRejected) return NickInputField->Reject("Error_InvalidName");
  const engine::Vec3 rest = panel.Position();
  panel.SetActive(true);
  panel.SetWorldPosition(CameraHelper->Top + engine::Vec3(0, AboveScreen, 0));
  BlackBackground->SetActive(true);
  engine::Sequence fall(*this);
  fall.Append(
      engine::MoveTo(panel, rest + engine::Vec3(0, BounceHeight, 0), 0.3f).SetEase(engine::Ease::Linear));
  fall.Append(engine::MoveTo(panel, rest, 0.7f).SetEase(engine::Ease::OutElastic));
  fall.AppendCallback([this] { NickInputField->Open(); });
  fall.SetSpeed(1.2f);
}

void CLEnterenceDialog::OnNicknameButtonClick() {
  if (!NetworkHelper::IsThereConnection()) {
    ToastManager::ShowTerm("Error_Connection");
    return Close();
  }
  if (NickInputField->Validate()) Join(NickInputField->Name());
}

}  // namespace game
