// Arranges the icons beside the map in two columns. The icons are its child nodes, from top to bottom.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"

namespace game {

class MapDisplay;

class MapDisplayController : public engine::Component {
 public:
  void OnCreated() override;

  // Rearranges all icons. Called when an icon has been shown or hidden, or when the result of its
  // CanBeSwapped has changed. If there are three icons on the left and at most one on the right, the first
  // visible icon on the left for which CanBeSwapped is true moves to the right.
  void OnMapDisplaysChange();

  void PrepareAll();
  void PlayStarCollectAnimations(int starCount);

 private:
  void UpdateMapDisplays();
  static void SwapMapSide(MapDisplay& display);

  std::vector<engine::Link<MapDisplay>> _displays;
  int _leftIconCount = 0, _rightIconCount = 0;  // visible icons in each column
  engine::Link<MapDisplay> _swappedMapDisplay;  // icon that has moved to the right column, or null
};

}  // namespace game
