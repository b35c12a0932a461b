#include "play/booster_tutorial.h"

#include "data/once_data_helper.h"
#include "engine/format.h"
#include "play/booster_manager.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {

// Above the slot, in its own units.
constexpr engine::Vec3 ArrowPlace{0, 1.24f, 0};

void PointAtBooster(TutorialManager& manager, int boosterId) {
  manager.ShowBoosterHighlight(boosterId);
  manager.ShowArrow(BoosterManager::Instance()->BoosterButtons[size_t(boosterId)]->ToWorld(ArrowPlace), -90);
}

}  // namespace

void BoosterTutorial::Process(Cell* clickedCell) {
  if (CurrentStep > 1) {
    OnceDataHelper::Instance()->CompleteKey(_content.CompleteKey);
    Manager().HideBoosterHighlight();
    return RemoveTutorial();
  }
  Manager().EnableBackgroundButton();
  Manager().BackgroundFadeIn();
  Manager().ShowDialog(engine::Format("Tutorial_{0:0000}", _content.Level), {4, 4.3f}, true);
  PointAtBooster(Manager(), _content.BoosterId);
}

void Tutorial10::Process(Cell* clickedCell) {
  TutorialManager& manager = Manager();
  if (CurrentStep == 1) {
    TutorialManager::ShowBoosterPanel = false;
    manager.BackgroundFadeIn();
    manager.ShowDialog("Tutorial_0010_1", {4, 3}, false);
    PointAtBooster(manager, 0);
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
