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
  if (_swappedMapDisplay) SwapMapSide(*_swappedMapDisplay);  // back to the left
  _swappedMapDisplay = nullptr;
  UpdateMapDisplays();
  const bool isLeftFull = _leftIconCount >= 3, isRightFreer = _rightIconCount <= 1;
  if (!isLeftFull || !isRightFreer) return;
  const auto found = std::ranges::find_if(_displays, [](const auto& display) {
    return display && display->Host().Active() && display->MapSide == MapSide::Left &&
           display->CanBeSwapped();
  });
  if (found == _displays.end()) return;
  _swappedMapDisplay = *found;
  SwapMapSide(*_swappedMapDisplay);
  UpdateMapDisplays();
}

void MapDisplayController::PrepareAll() {
  for (auto& display : _displays) display->Prepare();
}

void MapDisplayController::PlayStarCollectAnimations(int starCount) {
  for (auto& display : _displays) display->PlayStarCollectAnimation(starCount);
}

// Places all icons in their columns. Hidden icons take up no space.
void MapDisplayController::UpdateMapDisplays() {
  struct Column {
    float X;
    int IconCount = 0;
    float ExtraSpace = 0;
  };
  Column left{LeftColumnX}, right{RightColumnX};
  for (const auto& display : _displays) {
    if (!display) continue;  // the map is being destroyed
    Column& column = display->MapSide == MapSide::Left ? left : right;
    const bool isVisible = display->Host().Active();
    if (isVisible) column.ExtraSpace += display->HeightOffset;
    display->SetDisplayPosition(column.IconCount, column.ExtraSpace, column.X);
    if (isVisible) ++column.IconCount;
  }
  _leftIconCount = left.IconCount;
  _rightIconCount = right.IconCount;
}

void MapDisplayController::SwapMapSide(MapDisplay& display) {
  display.MapSide = display.MapSide == MapSide::Left ? MapSide::Right : MapSide::Left;
}

}  // namespace game
