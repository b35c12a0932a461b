// Teams by their name.
#pragma once

#include <cstdint>
#include <vector>

#include "map/tab_page.h"
#include "social/suggested_team.h"

namespace game {

class SearchTeamTab : public TabPage {
 public:
  // What was found, or that the search failed.
  void CreateEntries(std::vector<SuggestedTeam> teams) {}
  void ShowError() {}
  // That team turned the player down.
  void InformReject(int64_t teamId) {}
  void ClearText() {}
};

}  // namespace game
