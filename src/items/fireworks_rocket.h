// One of the three rockets of a fireworks.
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

// It takes off from its place in the tube, chooses its target only then, and follows it when it falls. Where
// it comes down the cell is hit. Goes back to its pool by itself.
class FireworksRocket : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // Takes its place in the tube: 0 in the middle, 1 left, 2 right; and takes off after that many seconds.
  void Prepare(int order, float delay);

  engine::Link<engine::Sprite> CurrentSpriteRenderer, Shadow;
  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Effect> TrailParticles;
  // Turned into the direction of flight.
  engine::Link<engine::Node> RocketTransform, RocketShadowTransform;

 private:
  engine::Routine WaitAndLaunch(float delay);
  bool ChooseTarget();
  void FollowTarget();
  engine::Vec3 TargetPosition() const;
  void PlanFlight(engine::Vec3 from, engine::Vec3 to);
  void TakeOff();
  void FlyTo(float seconds);
  void TurnTowards(float degrees);
  void Turn(float degrees);
  void Land();

  engine::Ref<Item> _targetItem;  // none when it flies to the cell
  engine::Ref<Cell> _targetCell;
  engine::Vec3 _endPosition{0, 0, 0};  // where the target was when it took off

  // The points of its way, and when it is there.
  static constexpr size_t Steps = 60;
  std::array<engine::Vec3, Steps + 1> _points;
  std::array<float, Steps + 1> _times;
};

}  // namespace game
