#include "social/dialogs/leave_team_dialog.h"

#include "engine/fields.h"
#include "social/dialogs/tournament_warning.h"
#include "social/social_helper.h"

namespace game {
namespace {
const engine::Register<LeaveTeamDialog> registered{"LeaveTeamDialog"};
}

void LeaveTeamDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("Content", Content);
  fields("WarningContainer", WarningContainer);
  fields.Action("LeaveTeam", [this] { LeaveTeam(); });
}

void LeaveTeamDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  WarningContainer->SetActive(TournamentWarning::CanLosePrize());
}

void LeaveTeamDialog::LeaveTeam() {
  SocialHelper* hub = SocialHelper::Instance();
  if (_clicked || !hub) return;
  _clicked = true;
  Content->SetActive(false);
  hub->LeaveEnded.Subscribe(*this, [this](bool) { CloseWhenInFront(); });  // LeaveTeamAction reports failures
  hub->RequestLeaveTeam();
}

}  // namespace game
