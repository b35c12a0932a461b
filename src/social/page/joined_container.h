// Content of the team page for a player who is in a team.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/object.h"
#include "map/tab_page.h"
#include "social/chat_tab.h"
#include "social/page/my_team_tab.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

struct Team;

class JoinedContainer : public TabContainer {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDisabled() override;

  // Returns the player's team, or null if there is none or it is still unknown.
  static const Team* OwnTeam();
  // Returns the name of a member, or an empty string if it is unknown.
  static std::string NickOf(int64_t userId);

  // Update the team's name and badge, the number of members online, and the total number of members.
  void UpdateTeamNames();
  void UpdateOnlineUserCounts();
  void UpdateOfflineUserCounts();

  engine::Link<game::ChatTab> ChatTab;
  engine::Link<game::MyTeamTab> MyTeamTab;
  engine::Link<engine::Sprite> TeamBadge;
  std::vector<engine::Link<engine::Label>> TeamNames, OnlineCounts, OfflineCounts;
};

}  // namespace game
