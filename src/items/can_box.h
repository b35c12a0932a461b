// A single can in the can toss.
#pragma once

#include "engine/component.h"

namespace engine {
class Animator;
class Sprite;
}  // namespace engine

namespace game {

// A can. Shakes with one of the clips "CanItemShakeUp1" to "CanItemShakeUp3" if no other can stands on it,
// otherwise with one of "CanItemShakeDown1" to "CanItemShakeDown5".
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
