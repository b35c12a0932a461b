// Makes a heavy piece bounce twice when it lands.
#pragma once

#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

// Makes a heavy piece bounce when it lands. Attached to the node that holds the piece's pictures.
class BounceOnFall : public FallListener {
 public:
  void StartFall() override;
  void EndFall(float crashSpeed) override;
  // Resets the position, in case the piece returns to its pool during a bounce.
  void OnDisabled() override;

 private:
  engine::Tween _fallDeformAnimation;
};

}  // namespace game
