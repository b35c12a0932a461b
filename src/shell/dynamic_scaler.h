// Stretches a picture over the whole width of the screen.
#pragma once

#include "engine/component.h"

namespace game {

// Attached to the node of the sprite. Doesn't change its height.
class DynamicScaler : public engine::Component {
 public:
  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace game
