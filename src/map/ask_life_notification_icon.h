// The badge on the team page that says that the player can ask for lives.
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
  // 0 hides it, and so does having no team.
  void UpdateCount(int count);

  engine::Link<engine::Label> CountText;
  engine::Link<engine::Sprite> CountBackground;
};

}  // namespace game
