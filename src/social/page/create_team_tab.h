// The form for a new team.
#pragma once

#include "map/tab_page.h"

namespace game {

class CreateTeamTab : public TabPage {
 public:
  // While the server is asked, nothing can be changed.
  void LockFields() {}
  void UnLockFields() {}
};

}  // namespace game
