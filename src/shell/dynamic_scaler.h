// Stretches a picture over the whole width of the screen.
#pragma once

#include "engine/component.h"

namespace game {

// Belongs on the sprite's node. The height stays the same.
class DynamicScaler : public engine::Component {
 public:
  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace game
