// Puts the pieces that are collected in one frame in order, so that they fly one after another.
#pragma once

#include <array>
#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class CollectAnimation;

// One for each gameplay scene. Groups the flights of a frame by goal, after everything else has run.
class CollectManager : public engine::Component, public engine::SingleInstance<CollectManager> {
 public:
  void OnLateFrame() override;
  void Register(CollectAnimation& animation);

 private:
  std::array<std::vector<engine::Ref<CollectAnimation>>, 4> _collects;  // by slot of the top panel
  bool _dirty = false;
};

}  // namespace game
