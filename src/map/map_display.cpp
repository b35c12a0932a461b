#include "map/map_display.h"

#include "engine/make_enum_names.h"

#include "engine/fields.h"
#include "map/map_display_controller.h"

namespace game {

engine::ValueNames EnumNames(MapSide) { return engine::Names<MapSide, 2>(); }
namespace {
constexpr float IconDistance = 2.452f;
}

void MapDisplay::Describe(engine::Fields& fields) {
  fields("MapDisplayController", MapDisplayController);
  fields("MapSide", MapSide);
  fields("HeightOffset", HeightOffset);
}

void MapDisplay::OnEnabled() {
  if (MapDisplayController) MapDisplayController->OnMapDisplaysChange();
}

void MapDisplay::OnDisabled() { OnEnabled(); }

void MapDisplay::SetDisplayPosition(int order, float heightOffset, float horizontalPosition) {
  if (!_startPosition) _startPosition = Host().Position();
  const float y = _startPosition->y - (float(order) * IconDistance + heightOffset);
  Host().SetPosition({horizontalPosition, y, Host().Position().z});
  ResetTutorialArrowPosition();
}

void MapDisplay::SetTutorialMembers(engine::Node& arrow, float arrowOffset) {
  _tutorialArrowContainer = arrow;
  _arrowOffset = arrowOffset;
  ResetTutorialArrowPosition();
}

void MapDisplay::ResetTutorialArrowPosition() {
  if (_tutorialArrowContainer)
    _tutorialArrowContainer->SetWorldPosition(
        Host().Parent()->ToWorld(Host().Position() - engine::Vec3(0, _arrowOffset, 0)));
}

}  // namespace game
