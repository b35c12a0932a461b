// Keeps the icons beside the map in two columns.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class MapDisplay;

class MapDisplayController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // An icon was switched on or off, or may change its column now: all close up. With three on the left and at
  // most one on the right, the first that can goes over to the right.
  void OnMapDisplaysChange();

  void PrepareAll();
  void PlayStarCollectAnimations(int starCount);

  std::vector<engine::Link<MapDisplay>> MapDisplays;  // from the top; the first one never changes its column

 private:
  void UpdateMapDisplays();
  void SwapMapSide(MapDisplay& display);

  int _leftActiveCounter = 0, _rightActiveCounter = 0;
  engine::Link<MapDisplay> _swappedMapDisplay;
};

}  // namespace game
