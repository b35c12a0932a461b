#include "social/dialogs/change_team_dialog.h"

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "shell/log_manager.h"
#include "social/badges.h"
#include "social/dialogs/tournament_warning.h"
#include "social/page/joined_container.h"
#include "social/page/teams_page.h"
#include "social/social_helper.h"
#include "social/team.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<ChangeTeamDialog> registered{"ChangeTeamDialog"};
}

void ChangeTeamDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("LeaveText", LeaveText);
  fields("WarningContainer", WarningContainer);
  fields("LoadingIcon", LoadingIcon);
  fields("CurrentTeamName", CurrentTeamName);
  fields("NewTeamName", NewTeamName);
  fields("OldBadgeSprite", OldBadgeSprite);
  fields("NewBadgeSprite", NewBadgeSprite);
  fields("Buttons", Buttons);
  fields("ButtonsOff", ButtonsOff);
  fields.Action("OnYesClick", [this] { OnYesClick(); });
}

void ChangeTeamDialog::Show(const wire::TeamInfo& newTeam, JoinReason::JoinReferral referral,
                            const std::optional<SuggestedTeam>& suggestedTeam) {
  auto* dialog = DialogManager::Instance()->ShowDialog<ChangeTeamDialog>("SocialChangeTeamDialog");
  if (!dialog) return;
  dialog->_referral = referral;
  dialog->_teamId = newTeam.id;
  dialog->_teamEntry = suggestedTeam;
  dialog->NewTeamName->SetPlain(newTeam.name.value_or(""));
  dialog->NewBadgeSprite->Picture = Badges::PictureOf(newTeam.badge.value_or(""));
}

void ChangeTeamDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  const bool warn = TournamentWarning::CanLosePrize();
  LeaveText->SetActive(!warn);
  WarningContainer->SetActive(warn);
  _userId = UserIdHelper::Instance()->UserId;
  _oldTeamId = UserIdHelper::Instance()->TeamId();
  CurrentTeamName->SetPlain(UserIdHelper::Instance()->TeamName());
  if (const Team* team = JoinedContainer::OwnTeam()) OldBadgeSprite->Picture = Badges::PictureOf(team->Badge);
}

void ChangeTeamDialog::OnYesClick() {
  SocialHelper* hub = SocialHelper::Instance();
  if (_actionInProgress || !hub) return;
  _actionInProgress = true;
  DisableColliders();
  LoadingIcon->SetActive(true);
  Buttons->SetActive(false);
  ButtonsOff->SetActive(true);
  hub->LeaveEnded.Subscribe(*this, [this](bool success) { OnLeaveEnd(success); });
  hub->RequestLeaveTeam();
}

void ChangeTeamDialog::OnLeaveEnd(bool success) {
  SocialHelper& hub = *SocialHelper::Instance();
  if (!success) {
    if (UseRetry()) return hub.RequestLeaveTeam();
    return CloseWhenInFront();
  }
  hub.JoinEnded.Subscribe(*this, [this](bool joined, const SocialError& error) { OnJoinEnd(joined, error); });
  JoinTeam();
}

// Returns whether a failed step of the change can be repeated, and uses up a retry. Retries are safe, because
// leaving or joining twice does no harm.
bool ChangeTeamDialog::UseRetry() {
  return _userId == UserIdHelper::Instance()->UserId && _retriesLeft-- > 0;
}

void ChangeTeamDialog::OnJoinEnd(bool success, const SocialError& error) {
  LogManager::Debug(LogTags::ChangeTeam, "Change team result: {0}, error code: {1}", success, error.ErrorNo);
  if (success) return TeamsPage::Open();
  const bool isReasonUnknown = error.ErrorNo == SocialError::None;  // for example, the connection was lost
  if (isReasonUnknown) {
    if (UseRetry()) return JoinTeam();
    return CloseWhenInFront();
  }
  // If the leader of the new team still has to accept the player, the player doesn't return to the old team.
  if (error.ErrorNo == SocialError::JoinPending || _teamId == _oldTeamId) return CloseWhenInFront();
  _teamId = _oldTeamId;
  _referral = JoinReason::REF_JOIN_BACK;
  _teamEntry.reset();
  JoinTeam();
}

void ChangeTeamDialog::JoinTeam() {
  const char* which = _teamId == _oldTeamId ? "old" : "new";
  LogManager::Debug(LogTags::ChangeTeam, "Joining {0} team: {1}", which, _teamId);
  SocialHelper::Instance()->JoinToTeam(_teamId, {JoinReason::CHANGE, _referral}, _teamEntry);
}

}  // namespace game
