// Keeps the icons beside the map, which are its children from the top, in two columns.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class MapDisplay;

class MapDisplayController : public engine::Component {
 public:
  void OnCreated() override;

  // An icon was switched on or off, or may change its column now: all close up. With three on the left and at
  // most one on the right, the first that can goes over to the right.
  void OnMapDisplaysChange();

  void PrepareAll();
  void PlayStarCollectAnimations(int starCount);

 private:
  void UpdateMapDisplays();
  void SwapMapSide(MapDisplay& display);

  std::vector<engine::Link<MapDisplay>> _displays;
  int _leftActiveCounter = 0, _rightActiveCounter = 0;
  engine::Link<MapDisplay> _swappedMapDisplay;
};

}  // namespace game
