// Determines the order of pieces that are collected in the same frame, so that they fly one after another.
#pragma once

#include <array>
#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "levels/level_limits.h"

namespace game {

class CollectAnimation;

// Determines the order in which collected pieces fly to their goals. Runs at the end of each frame. One
// instance per gameplay scene.
class CollectManager : public engine::Component, public engine::SingleInstance<CollectManager> {
 public:
  void OnLateFrame() override;
  void Register(CollectAnimation& animation);

 private:
  std::array<std::vector<engine::Ref<CollectAnimation>>, MaxGoals> _newFlights;  // by slot of the top panel
  bool _hasNewFlights = false;
};

}  // namespace game
