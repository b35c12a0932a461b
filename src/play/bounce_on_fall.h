// The two small bounces of a heavy piece that lands.
#pragma once

#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

// Sits on the node that holds the piece's pictures.
class BounceOnFall : public FallListener {
 public:
  void StartFall() override;
  void EndFall(float crashSpeed) override;
  // A piece that leaves the board in its bounce comes back at rest.
  void OnDisabled() override;

 private:
  engine::Tween _fallDeformAnimation;
};

}  // namespace game
