// What the page of the teams shows to a player who is in none.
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

  // A team has answered the player, or is asked now: the rows of both lists show the buttons that fit.
  void UpdateTeamButtons();

  engine::Link<TeamsTab> CurrentTeamsTab;
  engine::Link<CreateTeamTab> CurrentCreateTeamTab;
  engine::Link<SearchTeamTab> CurrentSearchTab;
};

}  // namespace game
