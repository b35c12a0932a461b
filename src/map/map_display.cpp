#include "map/map_display.h"

#include "engine/make_enum_names.h"

#include "engine/fields.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "map/map_display_controller.h"
#include "map/map_manager.h"
#include "play/map_tutorial.h"
#include "shell/camera_helper.h"
#include "shell/constants.h"

namespace game {

engine::ValueNames EnumNames(MapSide) { return engine::Names<MapSide, 2>(); }
namespace {
// Distance between two icons in a column. On tablets, it is smaller, so that three icons fit above a chest.
// ArrowSwing: how far the tutorial's arrow moves.
constexpr float IconDistance = 2.452f, TabletIconDistance = 2.24f, ArrowSwing = -0.46f;
}  // namespace

void MapDisplay::Describe(engine::Fields& fields) {
  fields("MapSide", MapSide);
  fields("HeightOffset", HeightOffset);
}

void MapDisplay::OnEnabled() { RearrangeIcons(); }
void MapDisplay::OnDisabled() { RearrangeIcons(); }

void MapDisplay::RearrangeIcons() {
  if (auto* icons = Host().GetInParents<MapDisplayController>()) icons->OnMapDisplaysChange();
}

void MapDisplay::SetDisplayPosition(int order, float heightOffset, float horizontalPosition) {
  if (!_startPosition) _startPosition = Host().Position();
  const float distance = CameraHelper->IsIpad ? TabletIconDistance : IconDistance;
  const float y = _startPosition->y - (float(order) * distance + heightOffset);
  Host().SetPosition({horizontalPosition, y, Host().Position().z});
}

void MapDisplay::ShowTutorial(const engine::Template& tutorial, float arrowOffset,
                              std::function<void()> onClosed) {
  const engine::Ref<MapDisplay> icon = this;
  const engine::Ref<MapTutorial> shown = tutorial.Instantiate().Get<MapTutorial>();
  shown->Init("", std::move(onClosed), [icon] { MapTutorial::BringToFront(icon->Host(), false); });
  shown->EnableBackgroundButton(true);
  ContainerManager& pages = *MapManager::Instance()->CurrentContainerManager;
  if (pages.CurrentSlideNo() != 0) pages.SlideToPosition(0);
  MapTutorial::BringToFront(Host(), true);
  _onTapped = [shown] {
    if (shown) shown->HideTutorial();
  };
  _onDialogClosed = [shown] {
    if (shown) shown->Remove(false);
  };
  engine::CallLater(Constants::PointFiveSeconds, [shown, icon, arrowOffset] {
    if (!shown) return;
    shown->FadeInBackground();
    shown->ShowArrow(icon->Host(), {0, -arrowOffset, 0}, 0, ArrowSwing);
  }).SetOwner(*this);
}

}  // namespace game
