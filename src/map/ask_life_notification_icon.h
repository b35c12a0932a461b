// The badge on the team page that reminds the player to ask for lives.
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
  // Shows the number. The badge is hidden at 0 and for players without a team.
  void UpdateCount(int count);

  engine::Link<engine::Label> CountText;
  engine::Link<engine::Sprite> CountBackground;
};

}  // namespace game
