// The map, where the player is between levels.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"
#include "map/container_manager.h"

namespace game {

// One for each map scene.
class MapManager : public engine::Component, public engine::SingleInstance<MapManager> {
 public:
  // Its pictures are there: the loading screen may go.
  bool IsMapReady() const { return true; }
  // Goes on with what the map shows when it is opened.
  void StartAnimationFlowOnFocusIn() {}

  engine::Link<ContainerManager> CurrentContainerManager;
};

}  // namespace game
