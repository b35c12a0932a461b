// What the rows of all lists of players and teams have in common.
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

// The player's own row has a ground and a name of its own, whoever leads a team a second line, and the first
// three places a medal.
class PlayerRow : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  void ShowName(const std::string& name, bool own, bool leader = false);
  // Counted from 1.
  void ShowPlace(int place, int medals = 3);

  engine::Link<engine::Node> BackgroundSelf, BackgroundOther;
  engine::Link<engine::Label> NicknameSelfText, NicknameOtherText;
  engine::Link<engine::Label> LeaderSelfText, LeaderOtherText;  // none where leaders look like others
  engine::Link<engine::Label> RankText;
  engine::Link<engine::Sprite> MedalSpriteRenderer;
};

}  // namespace game
