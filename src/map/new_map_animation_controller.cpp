#include "map/new_map_animation_controller.h"

#include <algorithm>
#include <utility>

#include "board/level_builder.h"
#include "data/chest_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/tween.h"
#include "map/daily_bonus_display.h"
#include "map/level_star.h"
#include "map/map_manager.h"
#include "map/star_chest_display.h"
#include "map/swipe_manager.h"
#include "map/tavo_chest_display.h"
#include "shell/log_manager.h"
#include "ui/dialog_manager.h"
#include "ui/input_field.h"
#include "ui/sprite_button_listener.h"
#include "ui/tessary_scene_manager.h"

namespace game {
namespace {

const engine::Register<NewMapAnimationController> registered{"NewMapAnimationController"};

constexpr float StartDelay = 0.5f;  // seconds from the opening of the map to the first step

// Returns the number of stars that still have to fly into the chest. Stars that no longer fit into the chest
// aren't included.
int NewStarsInChest() {
  const int stars = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Stars);
  const int surplus = std::max(stars - ChestHelper::StarChestCollectCount, 0);
  const int newStars = ChestHelper::Instance()->StarCollectCount - surplus;
  return std::max(std::min(newStars, stars), 0);  // another device may have emptied the chest
}

// Whether the player is leaving the map, for example for the next level.
bool IsLeaving() {
  const Scenes next = TessarySceneManager::SceneToBeLoaded;
  return next != Scenes::None && !IsMap(next);
}

// Whether the map has to wait until this dialog has closed before it shows what is new. Always true for
// dialogs with a text field, so that the player isn't interrupted while typing.
bool BlocksNews(const Dialog& dialog) {
  return dialog.CanBlockFocusAnimations() || dialog.Host().GetInChildren<InputField>(true);
}

// Returns the step's WillProcess(), or false if it throws an exception.
bool WillProcess(const MapAnimation& step) {
  bool willProcess = false;
  engine::RunGuarded("WillProcess", step, [&] { willProcess = step.WillProcess(); });
  return willProcess;
}

}  // namespace

void NewMapAnimationController::Describe(engine::Fields& fields) {
  fields("CurrentMapManager", CurrentMapManager);
  fields("StarCollectStartPosition", StarCollectStartPosition);
  fields("LevelStarTarget", LevelStarTarget);
  fields("LevelStars", LevelStars);
  fields("StarChestDisplay", StarChestDisplay);
  fields("TavoChestDisplay", TavoChestDisplay);
  fields("DailyBonusDisplay", DailyBonusDisplay);
  fields("MapTutorialReference", MapTutorialReference);
}

void NewMapAnimationController::OnCreated() {
  for (auto& star : LevelStars) star->Host().SetActive(false);
  if (DialogManager* dialogs = DialogManager::Instance())
    dialogs->MapAnimationsRequested.Subscribe(*this, [this] { StartAnimationFlowOnFocusIn(); });
}

// --- Starting the opening sequence ---

void NewMapAnimationController::StartAnimationFlow() {
  if (AnimationFlowInProgress || ShouldWaitForMapManager) return;
  StarChestDisplay->DecreaseStarCount(NewStarsInChest());
  BeginFlow();
  StartRoutine(RunDueStepsLater());
}

engine::Routine NewMapAnimationController::RunDueStepsLater() {
  co_await engine::Seconds(StartDelay);
  RunDueSteps(false);
}

void NewMapAnimationController::StartAnimationFlowOnFocusIn() {
  _shouldRunAgain = AnimationFlowInProgress;  // at its end, the running sequence calls this function again
  if (AnimationFlowInProgress || ShouldWaitForMapManager || IsLeaving()) return;
  Dialog* dialog = DialogManager::GetActiveDialog();
  if (dialog && BlocksNews(*dialog)) {
    dialog->ShoudlPlayMapAnimationsOnClose = true;  // the dialog then calls this function again
    return;
  }
  RunDueSteps(true);
}

void NewMapAnimationController::BeginFlow() {
  AnimationFlowInProgress = true;
  _swipeBlocker = CurrentMapManager->CurrentSwipeManager->BlockSwipes();
  _clickBlocker = SpriteButtonListener::BlockClicks();
}

void NewMapAnimationController::RunDueSteps(bool isMapOpen) {
  Animations due;
  engine::RunGuarded("MapAnimation", [&] { due = GetMapAnimations(isMapOpen); });
  Run(std::move(due));
}

// --- Running the steps ---

void NewMapAnimationController::Run(Animations animations) {
  if (!AnimationFlowInProgress) BeginFlow();  // StartAnimationFlow begins it earlier
  _currentAnimations = std::move(animations);
  int last = int(_currentAnimations.size()) - 1;
  while (last >= 0 && !WillProcess(*_currentAnimations[size_t(last)])) --last;
  _lastShowingIndex = std::max(last, 0);
  LogManager::Debug(LogTags::MapAnimationController, "Last Will Process index is: {0}", _lastShowingIndex);
  Process(0, true);
}

// Runs the step with this index and all following ones. If a step ends immediately, the next one starts
// before this call returns. `wasSomethingShown`: by the previous step.
void NewMapAnimationController::Process(int index, bool wasSomethingShown) {
  const int stepNumber = ++_stepCount;  // unlike the index, never used again by a later sequence
  if (index == int(_currentAnimations.size())) return Complete();
  _clickBlocker = SpriteButtonListener::BlockClicks();  // the previous step may have enabled taps
  MapAnimation& step = *_currentAnimations[size_t(index)];
  const engine::Ref<NewMapAnimationController> self(*this);
  const auto continueFlow = [self, stepNumber, index](bool hasStepShown) {
    if (self && self->_stepCount == stepNumber) self->Process(index + 1, hasStepShown);
  };
  const auto onAbandoned = [=, abandonedStep = engine::Ref(step)] {
    if (self) self->SkipAbandonedStep(abandonedStep, stepNumber, [=] { continueFlow(wasSomethingShown); });
  };
  const bool succeeded = engine::RunGuarded("Process", step, [&] {
    step.Process(wasSomethingShown, index < _lastShowingIndex,
                 MapAnimation::Completion(continueFlow, onAbandoned));
  });
  if (!succeeded) continueFlow(wasSomethingShown);
}

// Called when a step has destroyed its callback without calling it: reports this in the next frame, and
// continues with the next step. Does nothing if the step has thrown an exception, because Process has then
// already moved on, or if the player is leaving the map.
void NewMapAnimationController::SkipAbandonedStep(engine::Ref<MapAnimation> step, int stepNumber,
                                                  std::function<void()> continueFlow) {
  if (!IsLive()) return;
  engine::CallLater(*this, 0, [this, step, stepNumber, continueFlow = std::move(continueFlow)] {
    const bool hasMovedOn = _stepCount != stepNumber;
    if (hasMovedOn || TessarySceneManager::IsInLoading()) return;
    engine::ReportFailure("Process", step, "ended without reporting it");
    continueFlow();
  });
}

void NewMapAnimationController::Complete() {
  AnimationFlowInProgress = false;
  *LevelBuilder::LastLevel = {};
  _clickBlocker.Release();
  _swipeBlocker.Release();
  if (OnAnimationCompleted) OnAnimationCompleted();
  if (_shouldRunAgain) StartAnimationFlowOnFocusIn();
}

}  // namespace game
