// Card of a friend, or of the player, in HighScoresPanel.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "engine/picture.h"

namespace engine {
class Label;
class Node;
class Sprite;
}  // namespace engine
namespace wire {
struct FriendScore;
}

namespace game {

class FriendPicture;

class HighscoreFriendDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // `rank` starts at 1.
  void Init(const wire::FriendScore& score, int rank);

  engine::Link<engine::Node> BackgroundImage;  // visible on every second card
  engine::Link<engine::Sprite> FrameImage;
  engine::Picture HighlightFrame;  // for the player's own card
  engine::Link<FriendPicture> FacebookImage;
  engine::Link<engine::Label> NameText, NoText, ScoreText;
};

}  // namespace game
