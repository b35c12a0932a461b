// Component that shows the name and rank in a row of a leaderboard or another ranked list.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Node;
class Sprite;
}  // namespace engine

namespace game {

// Shows the name and rank of a player or team. The player's own row has a special background and name label.
// In lists of team members, the word "Leader" appears below the leader's name. The first three ranks are
// shown as medals.
class PlayerRow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  void ShowName(const std::string& name, bool isOwn, bool isLeader = false);
  // `rank`: counted from 1; `medalCount`: number of ranks that are shown as a medal instead of a number.
  void ShowRank(int rank, int medalCount = 3);

  engine::Link<engine::Node> BackgroundSelf, BackgroundOther;
  engine::Link<engine::Label> NicknameSelfText, NicknameOtherText;
  engine::Link<engine::Label> LeaderSelfText, LeaderOtherText;  // null if leaders look like other members
  engine::Link<engine::Label> RankText;
  engine::Link<engine::Sprite> MedalSpriteRenderer;
};

}  // namespace game
