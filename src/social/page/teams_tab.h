// Teams that suit the player.
#pragma once

#include <vector>

#include "map/tab_page.h"
#include "social/suggested_team.h"

namespace game {

class TeamsTab : public TabPage {
 public:
  void CreateEntries(std::vector<SuggestedTeam> teams) {}
};

}  // namespace game
