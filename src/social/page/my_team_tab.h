// The members of the player's team.
#pragma once

#include "map/tab_page.h"

namespace game {

class MyTeamTab : public TabPage {
 public:
  // Builds the list anew, at once or only while it is seen.
  void UpdateTeamMembers() {}
  void UpdateIfActive() {}
};

}  // namespace game
