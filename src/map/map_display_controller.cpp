#include "map/map_display_controller.h"

#include <algorithm>
#include <utility>

#include "engine/node.h"
#include "map/map_display.h"

namespace game {
namespace {

const engine::Register<MapDisplayController> registered{"MapDisplayController"};

constexpr float LeftColumnX = -3.918f, RightColumnX = 3.995f;

}  // namespace

void MapDisplayController::OnCreated() {
  Host().ForEachChild([this](engine::Node& child) {
    if (auto* display = child.Get<MapDisplay>()) _displays.emplace_back(*display);
  });
}

void MapDisplayController::OnMapDisplaysChange() {
  if (MapDisplay* swapped = std::exchange(_swappedMapDisplay, nullptr).Get()) SwapMapSide(*swapped);
  UpdateMapDisplays();
  if (_leftActiveCounter < 3 || _rightActiveCounter > 1) return;
  const auto found = std::ranges::find_if(_displays, [](const auto& display) {
    return display && display->MapSide == MapSide::Left && display->CanBeSwapped();
  });
  if (found == _displays.end()) return;
  _swappedMapDisplay = *found;
  SwapMapSide(**found);
  UpdateMapDisplays();
}

void MapDisplayController::PrepareAll() {
  for (auto& display : _displays) display->Prepare();
}

void MapDisplayController::PlayStarCollectAnimations(int starCount) {
  for (auto& display : _displays) display->PlayStarCollectAnimation(starCount);
}

void MapDisplayController::UpdateMapDisplays() {
  _leftActiveCounter = _rightActiveCounter = 0;
  float leftOffset = 0, rightOffset = 0;
  for (const auto& display : _displays) {
    if (!display) continue;  // the map is being destroyed
    const bool left = display->MapSide == MapSide::Left, active = display->Host().Active();
    int& counter = left ? _leftActiveCounter : _rightActiveCounter;
    float& offset = left ? leftOffset : rightOffset;
    if (active) offset += display->HeightOffset;
    display->SetDisplayPosition(counter, offset, left ? LeftColumnX : RightColumnX);
    if (active) ++counter;
  }
}

void MapDisplayController::SwapMapSide(MapDisplay& display) {
  display.MapSide = display.MapSide == MapSide::Left ? MapSide::Right : MapSide::Left;
}

}  // namespace game
