// Content of the team page for a player without a team.
#pragma once

#include "engine/object.h"
#include "map/tab_page.h"
#include "social/page/create_team_tab.h"
#include "social/page/search_team_tab.h"
#include "social/page/teams_tab.h"

namespace game {

class NotJoinedContainer : public TabContainer {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;

  // Called when the player has asked to join a closed team, or was rejected by one. Updates the buttons in
  // the list of suggested teams and in the search results.
  void UpdateTeamButtons();

  engine::Link<TeamsTab> CurrentTeamsTab;
  engine::Link<CreateTeamTab> CurrentCreateTeamTab;
  engine::Link<SearchTeamTab> CurrentSearchTab;
};

}  // namespace game
