// The squash and the little hop of a piece that lands.
#pragma once

#include "engine/ease.h"
#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

// Sits on the node that holds the piece's pictures.
class SquashAndStrechOnFall : public FallListener {
 public:
  void StartFall() override;
  void EndFall(float crashSpeed) override;
  // A piece that leaves the board in its hop comes back at rest.
  void OnDisabled() override;

 protected:
  // What the pictures do when they land with that speed.
  virtual void DoHitAnimations(engine::Sequence& sequence, float crashSpeed);
  // Makes them so high, and narrower by as much. Their lower edge stays where it is, or rises by the jump.
  void Squash(engine::Sequence& sequence, float yScale, float seconds, float jump, engine::Ease ease);

 private:
  engine::Tween _fallDeformAnimation;
};

// Balloons wobble longer, also when something lands on them.
class BalloonSquashAndStretchOnFall : public SquashAndStrechOnFall {
 protected:
  void DoHitAnimations(engine::Sequence& sequence, float crashSpeed) override;
};

// Gifts only take back the stretch of their fall.
class GiftSquashAndStretchOnFall : public SquashAndStrechOnFall {
 protected:
  void DoHitAnimations(engine::Sequence& sequence, float crashSpeed) override;
};

}  // namespace game
