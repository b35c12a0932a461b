// Stretches a picture over the whole width of the screen.
#pragma once

#include "engine/component.h"

namespace game {

// Stretches the sprite on the same node to the width of the screen. Its height doesn't change.
class DynamicScaler : public engine::Component {
 public:
  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace game
