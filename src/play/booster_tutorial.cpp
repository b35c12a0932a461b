#include "play/booster_tutorial.h"

#include "data/booster_catalogue.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "engine/format.h"
#include "play/booster_button.h"
#include "play/booster_manager.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {

// Position of the arrow above the booster's button, in the button's local coordinates.
constexpr engine::Vec3 ArrowPosition{0, 1.24f, 0};

void PointAtBooster(TutorialManager& manager, InventoryItemType booster) {
  manager.ShowBoosterHighlight(booster);
  manager.ShowArrow(*BoosterManager::Instance()->FindButton(booster)->Free, ArrowPosition, -90);
}

}  // namespace

// Step 1 points at the booster. Any allowed click then ends the tutorial.
void BoosterTutorial::Process(Cell* clickedCell) {
  if (CurrentStep > 1) {
    OnceDataHelper::Instance()->CompleteKey(_booster.TutorialKey);
    Manager().HideBoosterHighlight();
    return RemoveTutorial();
  }
  Manager().EnableBackgroundButton();
  Manager().BackgroundFadeIn();
  Manager().ShowDialog(engine::Format("Tutorial_{0:0000}", _booster.UnlockLevel), {4, 4.3f}, true);
  PointAtBooster(Manager(), _booster.Type);
}

// The player first selects the hammer, then uses it.
void Tutorial10::Process(Cell* clickedCell) {
  if (CurrentStep == 1) return PointAtHammer();
  if (CurrentStep == 2) return PointAtTarget();
  OnceDataHelper::Instance()->CompleteKey(KeyTutorial10);
  Manager().HideBoosterHighlight();
  RemoveTutorial();
}

void Tutorial10::PointAtHammer() {
  TutorialManager::ShowBoosterPanel = false;
  Manager().BackgroundFadeIn();
  Manager().ShowDialog("Tutorial_0010_1", {4, 3}, false);
  PointAtBooster(Manager(), InventoryItemType::Hammer);
}

void Tutorial10::PointAtTarget() {
  CreateCells(ReservedCells());
  Manager().HideArrows();
  Manager().ShowHighlightCells();
  Manager().ShowDialog("Tutorial_0010_2", {4, 3}, false);
  Manager().ShowFinger({4, 0});
}

}  // namespace game
