// The mallet that smashes one piece.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace engine {
class Animator;
class Effect;
}  // namespace engine

namespace game {

class HammerBooster2D : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Comes in from there, strikes the target and ends when the screen is calm. `cellExplode` is called at the
  // blow.
  engine::Routine PlayIn(engine::Vec3 start, engine::Vec3 target, std::function<void()> cellExplode);
  // Flies back to where it came from.
  void PlayOut(engine::Vec3 start);

  engine::Link<engine::Animator> HitAnimator;
  engine::Link<engine::Effect> ExplodeParticle;

 private:
  engine::Tween _flight;
};

}  // namespace game
