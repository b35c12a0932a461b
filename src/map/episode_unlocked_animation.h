// The step for a newly opened episode. It has nothing to show at the moment, as there is only one episode.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace game {

class MapManager;

class EpisodeUnlockedAnimation : public MapAnimation {
 public:
  explicit EpisodeUnlockedAnimation(MapManager& mapManager) : _mapManager(mapManager) {}
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;

 private:
  engine::Ref<MapManager> _mapManager;
};

}  // namespace game
