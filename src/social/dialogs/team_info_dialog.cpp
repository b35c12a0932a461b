#include "social/dialogs/team_info_dialog.h"

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "map/ranking/leaderboard_page_controller.h"
#include "social/dialogs/team_card.h"
#include "social/page/joined_container.h"
#include "social/team.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<TeamInfoDialog> registered{"TeamInfoDialog"};
}

void TeamInfoDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Card", Card);
  fields("EditButtonContainer", EditButtonContainer);
  fields.Action("OnLeaveClick", [this] { CloseAndOpen("SocialLeaveTeamDialog"); });
  fields.Action("OnEditClick", [this] { CloseAndOpen("TeamEditDialog"); });
}

void TeamInfoDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  Card->Clear();
  ShowTeam();
}

// Shows the team as soon as it is known. The game may still be reconnecting when the dialog opens.
void TeamInfoDialog::OnFrame() {
  if (!_isTeamShown) ShowTeam();
}

void TeamInfoDialog::ShowTeam() {
  const Team* team = JoinedContainer::OwnTeam();
  if (!team) return;
  _isTeamShown = true;
  Card->Show({.Name = team->Name,
              .Description = team->Desc,
              .Badge = team->Badge,
              .Count = team->Count,
              .HelpWeek = team->HelpWeek,
              .HelpCount = team->HelpsCount,
              .Level = team->Level,
              .IsClosed = team->Closed});
  int64_t score = 0;
  for (const auto& [id, member] : team->Members) score += member.MaxLevelReached + member.CLScore;
  Card->ShowScore(score);
  EditButtonContainer->SetActive(team->Manager == UserIdHelper::Instance()->UserId);
  LeaderboardPageController::UpdateTeamScore(team->Id, int(score));
}

void TeamInfoDialog::CloseAndOpen(const char* next) {
  _nextDialog = next;
  Close();
}

void TeamInfoDialog::OnDialogClosed() {
  if (_nextDialog) DialogManager::Instance()->ShowDialog(_nextDialog);
  SimpleDialog::OnDialogClosed();
}

}  // namespace game
