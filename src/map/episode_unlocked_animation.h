// Meant to announce a newly unlocked episode on the map. Shows nothing at the moment, because there is only
// one episode.
#pragma once

#include "engine/object.h"
#include "map/map_animation.h"

namespace game {

class MapManager;

class EpisodeUnlockedAnimation : public MapAnimation {
 public:
  explicit EpisodeUnlockedAnimation(MapManager& mapManager) : _mapManager(mapManager) {}
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  bool WillProcess() const override;

 private:
  engine::Ref<MapManager> _mapManager;
};

}  // namespace game
