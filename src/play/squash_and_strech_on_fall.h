// Squashes a piece that lands, and makes it hop a little.
#pragma once

#include "engine/ease.h"
#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

// Squashes a piece when it lands, and makes it hop a little. Attached to the node that holds the piece's
// pictures.
class SquashAndStrechOnFall : public FallListener {
 public:
  void StartFall() override;
  void EndFall(float crashSpeed) override;
  // Resets the pictures, in case the piece returns to its pool during the hop.
  void OnDisabled() override;

 protected:
  // Adds the animation for a landing at the given speed.
  virtual void DoHitAnimations(engine::Sequence& sequence, float crashSpeed);
  // Scales the height of the pictures by `yScale`, and their width by 1 / `yScale`. Their lower edge stays in
  // place, or rises by `jump`.
  void Squash(engine::Sequence& sequence, float yScale, float seconds, float jump, engine::Ease ease);

 private:
  engine::Tween _fallDeformAnimation;
};

// Makes balloons wobble when they land, instead of hopping. Also makes balloons and jelly wobble when another
// piece lands on them.
class BalloonSquashAndStretchOnFall : public SquashAndStrechOnFall {
 protected:
  void DoHitAnimations(engine::Sequence& sequence, float crashSpeed) override;
};

// Gifts don't get squashed or hop when they land. They only lose the stretched shape that they have while
// falling.
class GiftSquashAndStretchOnFall : public SquashAndStrechOnFall {
 protected:
  void DoHitAnimations(engine::Sequence& sequence, float crashSpeed) override;
};

}  // namespace game
