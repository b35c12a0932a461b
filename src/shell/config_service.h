// What the device covers of the screen.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/per_run.h"

namespace game {

struct ConfigService {
  // The parts of the screen's height that lie above and below what the device leaves free. A window is free
  // everywhere.
  static inline engine::PerRun<float> ScreenOffsetYFactor{0}, BottomOffsetYFactor{0};

  // The same in world units.
  static float GetScreenOffsetY();
  static float GetBottomOffsetY();
  static float GetHalfBottomOffsetY() { return GetBottomOffsetY() / 2; }
};

// Moves what stands at the edges of a scene out of the covered parts, once at its start.
class UIAdjustPresenter : public engine::Component {
 public:
  std::vector<engine::Link<engine::Node>> TopTsfms, BottomTsfms;

  void Describe(engine::Fields& fields) override;
  void OnStart() override;
};

}  // namespace game
