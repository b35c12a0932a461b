// The anvil that falls through a column.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/routine.h"

namespace engine {
class Effect;
}

namespace game {

class ShakeAnimation;

class AnvilBooster : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Appears there, trailing dust.
  void PlayIn(engine::Vec3 place);
  // It has landed: the whole screen trembles.
  void PlayHit();
  // Until the screen is calm again.
  engine::Routine GetWaiter();

  engine::Link<engine::Node> AnvilSpriteRenderer;
  engine::Link<engine::Effect> TrailSmokeParticle;

 private:
  std::vector<engine::Ref<ShakeAnimation>> _shakes;
};

}  // namespace game
