#include "social/dialogs/team_info_join_dialog.h"

#include <utility>

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "social/dialogs/change_team_dialog.h"
#include "social/dialogs/team_card.h"
#include "social/page/teams_page.h"
#include "social/social_helper.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<TeamInfoJoinDialog> registered{"TeamInfoJoinDialog"};

constexpr int RowsInPool = 15, VisibleRows = 10;
constexpr float RowHeight = 1.4f, FirstRow = 0.8f, BottomPadding = 0.2f, ScrollOffset = 3, RowScale = 0.85f;
// Minimum number of seconds before the members appear if the team's data has already been loaded. The
// dialog's opening animation plays during this time.
constexpr float MembersDelay = 0.42f;
constexpr engine::Vec3 ToastOffset{0, 2, 0};

FriendEntryData RowOf(const wire::TeamMemberInfo& member, const wire::TeamInfo& team) {
  return {.Nick = member.nick.value_or(""),
          .UserId = member.Id,
          .MaxLevelReached = member.maxLevelReached,
          .HelpWeek = member.helpWeek,
          .HelpCount = member.helpCount,
          .CLScore = member.clScore,
          .IsManagerOfTeam = member.Id == team.manager,
          .IsCurrentUser = member.Id == UserIdHelper::Instance()->UserId};
}

}  // namespace

void TeamInfoJoinDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Card", Card);
  fields("LoadingIndicator", LoadingIndicator);
  fields("JoinButton", JoinButton);
  fields("JoinButtonOff", JoinButtonOff);
  fields("TeamEntryPrefab", TeamEntryPrefab);
  fields("TeamEntryScrollController", TeamEntryScrollController);
  fields.Action("OnJoinClick", [this] { OnJoinClick(); });
}

void TeamInfoJoinDialog::ShowTeamInfoFromParent(int64_t teamId, JoinReason::JoinReferral referral,
                                                GetTeamInfoCommand::TeamInfo cached,
                                                std::optional<SuggestedTeam> suggestedTeam) {
  auto* dialog = DialogManager::Instance()->ShowDialog<TeamInfoJoinDialog>("SocialTeamInfoJoinDialog");
  if (!dialog) return;
  dialog->_teamId = teamId;
  dialog->_referral = referral;
  dialog->_teamEntry = std::move(suggestedTeam);
  dialog->Load(std::move(cached));
}

// --- Loading and showing the team ---

// Requests the team's data, unless it is `cached`. In both cases, OnFrame shows the members later.
void TeamInfoJoinDialog::Load(GetTeamInfoCommand::TeamInfo cached) {
  Card->Clear();
  if (cached && cached->teamInfo) {
    ShowTeamInfo(*cached->teamInfo);
    _replyToShow = std::move(cached);
    _showAt = engine::Loop::Instance()->Now() + MembersDelay;
    return;
  }
  const auto onComplete = [dialog = engine::Ref(this)](GetTeamInfoCommand::TeamInfo reply) {
    if (dialog) dialog->_replyToShow = std::move(reply);
  };
  BackendCaller::Send<GetTeamInfoCommand>(_teamId, onComplete);
}

// Shows the team and its members when the dialog has fully opened, so that its content doesn't change during
// the animation.
void TeamInfoJoinDialog::OnFrame() {
  if (!_replyToShow || !_isPlayedIn || engine::Loop::Instance()->Now() < _showAt) return;
  const GetTeamInfoCommand::TeamInfo reply = std::move(*_replyToShow);
  _replyToShow.reset();
  ShowTeamInfoWithMembers(reply);
}

void TeamInfoJoinDialog::ShowTeamInfo(const wire::TeamInfo& team) {
  Card->Show({.Name = team.name.value_or(""),
              .Description = team.description.value_or(""),
              .Badge = team.badge.value_or(""),
              .Count = team.count,
              .HelpWeek = team.helpWeek,
              .HelpCount = team.helpCount,
              .Level = team.level,
              .IsClosed = team.isClosed});
}

void TeamInfoJoinDialog::ShowTeamInfoWithMembers(const GetTeamInfoCommand::TeamInfo& reply) {
  if (!reply || !reply->teamInfo) {
    ToastManager::ShowTerm("Error_TeamInfo");
    return Close();
  }
  _teamInfo = reply->teamInfo;
  LoadingIndicator->SetActive(false);
  JoinButton->SetActive(true);
  JoinButtonOff->SetActive(false);
  ShowTeamInfo(*_teamInfo);
  ShowMembers(reply->teamMembers);
}

void TeamInfoJoinDialog::ShowMembers(const std::vector<wire::TeamMemberInfo>& members) {
  std::vector<FriendEntryData> rows;
  int64_t teamScore = 0;
  for (const wire::TeamMemberInfo& member : members) {
    rows.push_back(RowOf(member, *_teamInfo));
    teamScore += rows.back().Score();
  }
  FriendEntryData::Rank(rows);
  if (!_rows) CreateList();
  TeamEntryScrollController->SetContentSize(RowHeight * float(rows.size()) + BottomPadding, false);
  _rows->UpdateDataProvider(std::move(rows));
  Card->ShowScore(teamScore);
  LeaderboardPageController::UpdateTeamScore(_teamInfo->id, int(teamScore));
}

void TeamInfoJoinDialog::CreateList() {
  _rows = std::make_unique<MemberRows>(*TeamEntryScrollController, *TeamEntryPrefab, RowsInPool, RowScale);
  _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRow, ScrollOffset);
}

// --- Joining ---

// Returns the text that tells why the player can't join the team, or null if they can.
const char* TeamInfoJoinDialog::FindJoinError() const {
  const int levelsWon = LevelHelper::Instance()->GetHighestLevelUserWon();
  if (!NetworkHelper::IsThereConnection()) return "Error_Connection";
  if (levelsWon < SocialHelper::UnlockLevel) return "Error_PassLevel";
  if (_teamInfo->count >= Team::MaxMembers) return "Error_TeamFull";
  if (_teamInfo->id == UserIdHelper::Instance()->TeamId()) return "Error_SameTeam";
  if (_teamInfo->level > levelsWon + 1) return "Error_LowLevel";
  // A player can't be in one team while waiting for another to accept them.
  if (_teamInfo->isClosed && UserIdHelper::Instance()->TeamId() != 0) return "Error_AlreadyInTeam";
  return nullptr;
}

void TeamInfoJoinDialog::OnJoinClick() {
  if (const char* error = FindJoinError())
    return ToastManager::ShowTerm(error, JoinButton->WorldPosition() + ToastOffset);
  const bool isInTeam = UserIdHelper::Instance()->TeamId() != 0;
  _actionAfterClose = isInTeam ? PendingAction::Change : PendingAction::Join;
  Close();
}

void TeamInfoJoinDialog::OnDialogClosed() {
  if (_actionAfterClose == PendingAction::Change) ChangeTeamDialog::Show(*_teamInfo, _referral, _teamEntry);
  if (_actionAfterClose == PendingAction::Join) Join();
  SimpleDialog::OnDialogClosed();
}

void TeamInfoJoinDialog::Join() {
  TeamsPage::Open();
  if (SocialHelper* hub = SocialHelper::Instance())
    hub->JoinToTeam(_teamId, {JoinReason::JOIN, _referral}, _teamEntry);
}

}  // namespace game
