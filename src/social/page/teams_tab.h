// Tab with teams that the server suggests to the player.
#pragma once

#include <vector>

#include "map/tab_page.h"
#include "social/suggested_team.h"

namespace game {

class TeamList;

// Requests new suggested teams each time the tab is shown.
class TeamsTab : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Activate() override;
  void ResetView() override;
  void OnPause(bool paused) override;

  void CreateEntries(std::vector<SuggestedTeam> teams);

  engine::Link<TeamList> Teams;
};

}  // namespace game
