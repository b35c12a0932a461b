#include "social/page/team_entry.h"

#include "backend/network_helper.h"
#include "data/once_data_helper.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "social/badges.h"
#include "social/dialogs/team_info_join_dialog.h"
#include "social/join_team_action.h"
#include "social/team.h"

namespace game {
namespace {
const engine::Register<TeamEntry> registered{"TeamEntry"};
}

void TeamEntry::Describe(engine::Fields& fields) {
  fields("TeamName", TeamName);
  fields("MemberCount", MemberCount);
  fields("Button", Button);
  fields("Pending", Pending);
  fields("BadgeRenderer", BadgeRenderer);
  fields.Action("OnSelect", [this] { OnSelect(); });
}

void TeamEntry::SetContent(const TeamEntryData& data) {
  SuggestedTeam = data.CurrentSuggestedTeam;
  Referral = data.Referral;
  TeamName->SetPlain(SuggestedTeam.Name);
  MemberCount->SetText(
      engine::Format(engine::Term("Page_Team_MemberCountLabel"), SuggestedTeam.Count, Team::MaxMembers));
  BadgeRenderer->Picture = Badges::PictureOf(SuggestedTeam.Badge);
  UpdateButtonStyle();
}

void TeamEntry::UpdateButtonStyle() {
  const bool pending =
      OnceDataHelper::Instance()->IsCompleted(JoinTeamAction::GenerateIsPendingKey(SuggestedTeam.Id));
  Button->SetActive(!pending);
  Pending->SetActive(pending);
}

void TeamEntry::OnSelect() {
  if (NetworkHelper::IsThereConnection())
    TeamInfoJoinDialog::ShowTeamInfoFromParent(SuggestedTeam.Id, Referral, {}, SuggestedTeam);
}

}  // namespace game
