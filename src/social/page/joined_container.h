// What the page of the teams shows to a player who is in one.
#pragma once

#include "engine/object.h"
#include "map/tab_page.h"
#include "social/chat_tab.h"
#include "social/page/my_team_tab.h"

namespace game {

class JoinedContainer : public TabContainer {
 public:
  // Name and badge, and how many members are online and in all.
  void UpdateTeamNames() {}
  void UpdateOnlineUserCounts() {}
  void UpdateOfflineUserCounts() {}

  engine::Link<game::ChatTab> ChatTab;
  engine::Link<game::MyTeamTab> MyTeamTab;
};

}  // namespace game
