// One of the three rockets of a fireworks piece.
#pragma once

#include <array>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/routine.h"

namespace engine {
class Animator;
class Effect;
class Node;
class Sprite;
}  // namespace engine

namespace game {

class Cell;
class Item;

// A rocket that chooses its target at take-off and follows the target if it falls. On arrival, the rocket
// hits the target's cell and returns to its pool.
class FireworksRocket : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Puts the rocket into the tube (`position` 0: middle, 1: left, 2: right) and launches it after `delay`
  // seconds.
  void Prepare(int position, float delay);

  engine::Link<engine::Sprite> CurrentSpriteRenderer, Shadow;
  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Effect> TrailParticles;
  // Nodes that turn to face the direction of flight.
  engine::Link<engine::Node> RocketTransform, RocketShadowTransform;

 private:
  engine::Routine WaitAndLaunch(float delay);
  bool ChooseTarget();
  void UpdateTarget();
  engine::Vec3 TargetPosition() const;
  void PlanFlight(engine::Vec3 from, engine::Vec3 to);
  void TakeOff();
  engine::Vec3 PlannedPosition(float seconds) const;
  void UpdateFlight(float seconds);
  void TurnTowards(float degrees);
  void SetRocketAngle(float degrees);
  void Land();

  engine::Ref<Item> _targetItem;  // null if the rocket flies to the cell itself
  engine::Ref<Cell> _targetCell;
  engine::Vec3 _endPosition{0, 0, 0};  // position of the target at take-off

  // Points of the planned path, and the times at which the rocket reaches them.
  static constexpr size_t PathSteps = 60;
  std::array<engine::Vec3, PathSteps + 1> _pathPoints;
  std::array<float, PathSteps + 1> _arrivalTimes;
};

}  // namespace game
