// Row in a list of team members.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class KickButton;
class PlayerRow;

struct FriendEntryData {
  std::string Nick;
  int64_t UserId = 0;
  int64_t MaxLevelReached = 0;
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in HelpWeek
  int CLScore = 0;                      // score in the champions league
  bool IsManagerOfTeam = false, IsCurrentUser = false;
  bool CanBeKicked = false;  // whether the player can remove this member
  int OrderNo = 0;           // rank in the team, from 1

  // The member's contribution to the team score.
  int64_t Score() const { return MaxLevelReached + CLScore; }
  // Sorts the members, the best first, and sets their OrderNo.
  static void Rank(std::vector<FriendEntryData>& members);
};

class FriendEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const FriendEntryData& data);

  // Called when the row is tapped. Shows or hides the kick button if the player may remove this member.
  void ShowKick();
  void Kick();

  engine::Link<PlayerRow> Row;
  engine::Link<engine::Label> LevelText, MaxLevelText, CLScore;
  engine::Link<engine::Node> CLContainer;  // hidden for members who aren't in the league
  // Null in TeamInfoJoinDialog.
  engine::Link<engine::Label> HelpsText, HelpsCountText;
  engine::Link<game::KickButton> KickButton;

 private:
  FriendEntryData _friendEntryData;
};

}  // namespace game
