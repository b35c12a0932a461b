#include "map/map_display.h"

#include "engine/make_enum_names.h"

#include "engine/fields.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "map/map_display_controller.h"
#include "map/map_manager.h"
#include "play/map_tutorial.h"
#include "shell/camera_helper.h"

namespace game {

engine::ValueNames EnumNames(MapSide) { return engine::Names<MapSide, 2>(); }
namespace {
// Distance between two icons in a column. On tablets, it is smaller, so that three icons fit above a chest.
constexpr float IconDistance = 2.452f, TabletIconDistance = 2.24f;
// TutorialDelay: seconds until the map is dimmed, so that the player sees it first. ArrowSwing: how far the
// tutorial's arrow moves.
constexpr float TutorialDelay = 0.5f, ArrowSwing = -0.46f;
}  // namespace

void MapDisplay::Describe(engine::Fields& fields) {
  fields("MapSide", MapSide);
  fields("HeightOffset", HeightOffset);
}

void MapDisplay::OnEnabled() {
  RearrangeIcons();
  Host().SetScale(0.5f);
  engine::ScaleTo(Host(), 1, 0.3f).SetEase(engine::Ease::OutBack);
}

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

void MapDisplay::ShowTutorial(const engine::Template& tutorialTemplate, float arrowOffset,
                              std::function<void()> onClosed) {
  const engine::Ref<MapTutorial> tutorial = tutorialTemplate.Instantiate().Get<MapTutorial>();
  const auto restoreDrawingOrder = [icon = engine::Ref(this)] {
    MapTutorial::BringToFront(icon->Host(), false);
  };
  tutorial->Init("", std::move(onClosed), restoreDrawingOrder);
  tutorial->EnableBackgroundButton(true);
  ContainerManager& pages = *MapManager::Instance()->CurrentContainerManager;
  if (pages.GetActivePage() != MapPage::Map) pages.ShowPage(MapPage::Map);
  MapTutorial::BringToFront(Host(), true);
  _onTapped = [tutorial] {
    if (tutorial) tutorial->HideTutorial();
  };
  _onDialogClosed = [tutorial] {
    if (tutorial) tutorial->Remove(false);
  };
  engine::CallLater(*this, TutorialDelay, [this, tutorial, arrowOffset] {
    if (!tutorial) return;
    tutorial->FadeInBackground();
    tutorial->ShowArrow(Host(), {0, -arrowOffset, 0}, 0, ArrowSwing);
  });
}

}  // namespace game
