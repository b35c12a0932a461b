#include "social/page/teams_tab.h"

#include <utility>

#include "engine/fields.h"
#include "social/join_reason.h"
#include "social/page/team_list.h"
#include "social/social_helper.h"

namespace game {
namespace {
const engine::Register<TeamsTab> registered{"TeamsTab"};
}

void TeamsTab::Describe(engine::Fields& fields) { fields("Teams", Teams); }

void TeamsTab::Activate() {
  TabPage::Activate();
  SocialHelper::Instance()->FetchSuggestedTeams();
  Teams->ScrollToTop();
}

void TeamsTab::ResetView() { Teams->ScrollToTop(); }

void TeamsTab::OnPause(bool paused) {
  if (!paused) Activate();
}

void TeamsTab::CreateEntries(std::vector<SuggestedTeam> teams) {
  Teams->Show(std::move(teams), JoinReason::REF_SUGGESTED);
}

}  // namespace game
