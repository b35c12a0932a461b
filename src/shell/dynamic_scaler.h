// Stretches a picture over the whole width of the screen.
#pragma once

#include "engine/component.h"

namespace game {

// Lies beside the sprite; its height stays.
class DynamicScaler : public engine::Component {
 public:
  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace game
