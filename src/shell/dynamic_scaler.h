// Stretches a picture over the whole width of the screen.
#pragma once

#include "engine/component.h"

namespace game {

// Changes only the width of the sprite on its node.
class DynamicScaler : public engine::Component {
 public:
  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace game
