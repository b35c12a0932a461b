// One can of the can toss.
#pragma once

#include "engine/component.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// Its clips are "CanItemShakeUp1" to 3 for cans on which no other can stands, and "CanItemShakeDown1" to 5
// for the others.
class CanBox : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Shakes the can after another one was knocked off. `totalCount`: number of cans left.
  void PlayShakeAnimation(int totalCount);
  void Remove();
  // Index of the can's picture.
  int Look = 0;
  // Position in the order in which the cans are knocked off.
  int Id = 0;

  engine::Link<engine::Sprite> CurrentSpriteRenderer;
  engine::Link<engine::Animator> CurrentAnimator;

 private:
  bool _isRemoved = false;
};

}  // namespace game
