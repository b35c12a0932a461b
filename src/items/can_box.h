// One can of the can toss.
#pragma once

#include "engine/component.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// Its clips are "CanItemShakeUp1" to 3 for cans with nothing on them, "CanItemShakeDown1" to 5 for the
// others.
class CanBox : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // It shakes because one of its neighbours was knocked off; that many are left.
  void PlayShakeAnimation(int totalCount);
  void Remove();
  // Which of the pictures of cans it shows, counted from 0.
  int Look = 0;
  // Its place in the order in which cans are knocked off.
  int Id = 0;

  engine::Link<engine::Sprite> CurrentSpriteRenderer;
  engine::Link<engine::Animator> CurrentAnimator;

 private:
  bool _isRemoved = false;
};

}  // namespace game
