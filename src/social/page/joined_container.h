// What the page of the teams shows to a player who is in one.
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

  // The team that the player is in; none while that isn't known.
  static const Team* OwnTeam();
  // The name of a member; empty when it isn't known.
  static std::string NickOf(int64_t userId);

  // Name and badge, and how many members are online and in all.
  void UpdateTeamNames();
  void UpdateOnlineUserCounts();
  void UpdateOfflineUserCounts();

  engine::Link<game::ChatTab> ChatTab;
  engine::Link<game::MyTeamTab> MyTeamTab;
  engine::Link<engine::Sprite> TeamBadge;
  std::vector<engine::Link<engine::Label>> TeamNames, OnlineCounts, OfflineCounts;
};

}  // namespace game
