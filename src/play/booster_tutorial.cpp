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

void Tutorial10::Process(Cell* clickedCell) {
  TutorialManager& manager = Manager();
  if (CurrentStep == 1) {
    TutorialManager::ShowBoosterPanel = false;
    manager.BackgroundFadeIn();
    manager.ShowDialog("Tutorial_0010_1", {4, 3}, false);
    PointAtBooster(manager, InventoryItemType::Hammer);
  } else if (CurrentStep == 2) {
    CreateCells("4:0");
    manager.HideArrows();
    manager.ShowHighlightCells();
    manager.ShowDialog("Tutorial_0010_2", {4, 3}, false);
    manager.ShowFinger({4, 0});
  } else {
    OnceDataHelper::Instance()->CompleteKey(KeyTutorial10);
    manager.HideBoosterHighlight();
    RemoveTutorial();
  }
}

}  // namespace game
