// One friend, or the player, on the strip of high scores.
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
  // Places count from 1.
  void Init(const wire::FriendScore& score, int place);

  engine::Link<engine::Node> BackgroundImage;  // behind every second one
  engine::Link<engine::Sprite> FrameImage;
  engine::Picture HighlightFrame;  // the player's own
  engine::Link<FriendPicture> FacebookImage;
  engine::Link<engine::Label> NameText, NoText, ScoreText;
};

}  // namespace game
