// Changes the level button to the next level after a win.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace game {

class MapManager;

class LevelUnlockedAnimation : public MapAnimation {
 public:
  explicit LevelUnlockedAnimation(MapManager& mapManager) : _mapManager(mapManager) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;

 private:
  engine::Ref<MapManager> _mapManager;
};

}  // namespace game
