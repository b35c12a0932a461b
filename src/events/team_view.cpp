#include "events/team_view.h"

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "social/badges.h"
#include "social/dialogs/team_info_join_dialog.h"
#include "social/social_helper.h"
#include "ui/kick_button.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<TeamView> registered{"TeamView"};
}  // namespace

void TeamView::Describe(engine::Fields& fields) {
  fields("TeamBadge", TeamBadge);
  fields("ViewButton", ViewButton);
  fields("NoTeamColor", NoTeamColor);
  fields("Referral", Referral);
  fields("Lowest", Lowest);
  fields.Action("OnEntryClick", [this] { OnEntryClick(); });
  fields.Action("OnViewClick", [this] { OnViewClick(); });
}

void TeamView::SetTeam(int64_t teamId, const std::string& badge) {
  _teamId = teamId;
  const SocialHelper* hub = SocialHelper::Instance();
  if (!hub || !hub->BadgesDictionary) return;
  const Badges& badges = *hub->BadgesDictionary;
  TeamBadge->Picture = teamId > 0 ? badges.GetBadge(badge) : badges.BlankSprite;
  TeamBadge->Color = teamId > 0 ? engine::Color() : NoTeamColor;
}

void TeamView::OnEntryClick() {
  _selectedTeam.reset();
  if (_teamId <= 0) return;
  ViewButton->Toggle(Lowest);
  if (!ViewButton->IsActive()) return;
  BackendCaller::Send<GetTeamInfoCommand>(
      _teamId, [self = engine::Ref(*this), id = _teamId](GetTeamInfoCommand::TeamInfo team) {
        if (self && self->_teamId == id) self->_selectedTeam = std::move(team);
      });
}

void TeamView::OnViewClick() {
  const float y = (ViewButton->Up->ActiveSelf() ? ViewButton->Up : ViewButton->Down)->WorldPosition().y;
  ViewButton->Hide();
  if (!NetworkHelper::IsThereConnection()) return ToastManager::ShowTerm("Error_Connection", {0, y + 1, 0});
  if (SocialHelper* hub = SocialHelper::Instance()) hub->StartSocialHelper();
  TeamInfoJoinDialog::ShowTeamInfoFromParent(_teamId, JoinReason::JoinReferral(Referral), _selectedTeam);
}

}  // namespace game
