// A member of a team, as a row of a list.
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
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in that week
  int CLScore = 0;                      // in the champions league
  bool IsManagerOfTeam = false, IsCurrentUser = false;
  bool CanBeKicked = false;  // by the player
  int OrderNo = 0;           // the place in the team, from 1

  // What the member adds to the score of the team.
  int64_t Score() const { return MaxLevelReached + CLScore; }
  // Puts the best first and numbers them.
  static void Rank(std::vector<FriendEntryData>& members);
};

class FriendEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const FriendEntryData& data);

  // A tap on the row opens its menu, where the player may remove the member.
  void ShowKick();
  void Kick();

  engine::Link<PlayerRow> Row;
  engine::Link<engine::Label> LevelText, MaxLevelText, CLScore;
  engine::Link<engine::Node> CLContainer;  // only for who has come that far
  // Only in the player's own team.
  engine::Link<engine::Label> HelpsText, HelpsCountText;
  engine::Link<game::KickButton> KickButton;

 private:
  FriendEntryData _friendEntryData;
};

}  // namespace game
