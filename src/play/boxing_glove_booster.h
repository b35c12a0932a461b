// The glove on a spring that punches through a row.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/routine.h"

namespace engine {
class Animator;
class Effect;
}  // namespace engine

namespace game {

class ShakeAnimation;

class BoxingGloveBooster : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Appears there, for a punch of that many seconds.
  void PlayAnimationIn(engine::Vec3 place, float seconds);
  // It hits the edge: the whole screen trembles.
  void ShakeScreen();
  // The spring pulls it back, and it is gone.
  void PlayAnimationOut();

  engine::Link<engine::Animator> BoxingGloveAnimator;
  engine::Link<engine::Effect> ExplodeParticle, HitParticle;

 private:
  engine::Routine PlayOut();
  std::vector<engine::Ref<ShakeAnimation>> _shakes;
  engine::RoutineHandle _out;
};

}  // namespace game
