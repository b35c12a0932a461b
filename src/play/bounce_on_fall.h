// Makes a heavy piece bounce twice when it lands.
#pragma once

#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

// Makes a heavy piece bounce when it lands. Attached to the node that holds the piece's pictures.
class BounceOnFall : public FallListener {
 public:
  void StartFall() override { Reset(); }
  void EndFall(float crashSpeed) override;
  void OnDisabled() override { Reset(); }  // the piece may return to its pool during a bounce

 private:
  // Ends the bounce and resets the position.
  void Reset();
  engine::Tween _fallDeformAnimation;
};

}  // namespace game
