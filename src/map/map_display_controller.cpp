#include "map/map_display_controller.h"

#include <algorithm>
#include <utility>

#include "engine/fields.h"
#include "engine/node.h"
#include "map/map_display.h"

namespace game {
namespace {

const engine::Register<MapDisplayController> registered{"MapDisplayController"};

constexpr float LeftPosition = -3.918f, RightPosition = 3.995f;

}  // namespace

void MapDisplayController::Describe(engine::Fields& fields) { fields("MapDisplays", MapDisplays); }

void MapDisplayController::OnMapDisplaysChange() {
  if (MapDisplay* swapped = std::exchange(_swappedMapDisplay, nullptr).Get()) SwapMapSide(*swapped);
  UpdateMapDisplays();
  if (_leftActiveCounter < 3 || _rightActiveCounter > 1) return;
  const auto found = std::ranges::find_if(MapDisplays, [](const auto& display) {
    return display && display->MapSide == MapSide::Left && display->CanBeSwapped();
  });
  if (found == MapDisplays.end()) return;
  _swappedMapDisplay = *found;
  SwapMapSide(**found);
  UpdateMapDisplays();
}

void MapDisplayController::PrepareAll() {
  for (auto& display : MapDisplays) display->Prepare();
}

void MapDisplayController::PlayStarCollectAnimations(int starCount) {
  for (auto& display : MapDisplays) display->PlayStarCollectAnimation(starCount);
}

void MapDisplayController::UpdateMapDisplays() {
  _leftActiveCounter = _rightActiveCounter = 0;
  float leftOffset = 0, rightOffset = 0;
  for (const auto& display : MapDisplays) {
    if (!display) continue;  // the map is just being taken down
    const bool left = display->MapSide == MapSide::Left, active = display->Host().Active();
    int& counter = left ? _leftActiveCounter : _rightActiveCounter;
    float& offset = left ? leftOffset : rightOffset;
    if (active) offset += display->HeightOffset;
    display->SetDisplayPosition(counter, offset, left ? LeftPosition : RightPosition);
    if (active) ++counter;
  }
}

void MapDisplayController::SwapMapSide(MapDisplay& display) {
  display.MapSide = display.MapSide == MapSide::Left ? MapSide::Right : MapSide::Left;
}

}  // namespace game
