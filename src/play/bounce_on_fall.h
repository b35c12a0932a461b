// The two small bounces of a heavy piece that lands.
#pragma once

#include "engine/tween.h"
#include "play/fall_listener.h"

namespace game {

class BounceOnFall : public FallListener {
 public:
  void StartFall() override;
  void EndFall(float crashSpeed) override;

 private:
  engine::Tween _fallDeformAnimation;
};

}  // namespace game
