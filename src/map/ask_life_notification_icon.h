// Badge in the map's navigation bar that reminds the player to ask for lives.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class AskLifeNotificationIcon : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Shows `count` on the badge. The badge is hidden if `count` is 0 or the player has no team.
  void UpdateCount(int count);

  engine::Link<engine::Label> CountText;
  engine::Link<engine::Sprite> CountBackground;
};

}  // namespace game
