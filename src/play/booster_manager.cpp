#include "play/booster_manager.h"

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/collector_items_controller.h"
#include "items/item.h"
#include "play/booster_button.h"
#include "play/booster_use.h"
#include "play/booster_use_background_panel.h"
#include "play/settings_panel.h"
#include "play/tutorial_manager.h"
#include "shell/sorting_tools.h"
#include "ui/sprite_button.h"

namespace game {
namespace {

const engine::Register<BoosterManager> registered{"BoosterManager"};

using BoosterState = BoosterManager::BoosterState;

// Drawing order of the buttons. The selected button is drawn above the dark overlay, all others below it. The
// numbers on the buttons are drawn before the labels of the top panel, so that the numbers and labels need
// only one draw call.
constexpr int ButtonOrder = 7, PictureOrder = 8;
constexpr int SelectedButtonOrder = 301, SelectedPictureOrder = 302;
constexpr int TutorialOrderOffset = 1000;

bool IsBoardMoving() {
  return FallManager::AreFallsBlocked() || FallManager::AreThereFallingItems() ||
         FallManager::AreThereMechanicAnimations();
}

// Returns the level that the player has reached, which determines the unlocked boosters.
int GetReachedLevel() {
  if (TutorialManager::ForceShowTutorials) return LevelBuilder::OpenedAttempt->LevelNo;
  const LevelHelper* levels = LevelHelper::Instance();
  return levels ? levels->GetHighestLevelUserWon() + 1 : 1;
}

bool CanUseBoosters(const Level& level) {
  return BoosterTapListener::Instance()->BlockRequests.IsFree() && level.MovesLeft() > 0 &&
         !level.IsGoalsCompleted() && !CollectorItemsController::HasPendingLaunches();
}

}  // namespace

void BoosterManager::Describe(engine::Fields& fields) {
  fields("BoosterUseParticle", BoosterUseParticle);
  fields("BoosterBackground", BoosterBackground);
  fields("Boosters", Boosters);
}

void BoosterManager::OnStart() {
  CheckLockStates();
  UpdateBoosterCounts();
  InventoryHelper::Instance()->PurchaseGranted.Subscribe(*this, [this] { UpdateBoosterCounts(); });
}

void BoosterManager::SceneReloadedSetups() {
  if (_currentState != BoosterState::InGamePlay) SwitchToGamePlay();
  UpdateBoosterCounts();
}

// --- Buttons ---

std::vector<BoosterButton*> BoosterManager::Buttons() const {
  return Host().GetAllInChildren<BoosterButton>(true);
}

BoosterButton* BoosterManager::FindButton(InventoryItemType itemType) const {
  for (BoosterButton* button : Buttons())
    if (button->Type == itemType) return button;
  return nullptr;
}

void BoosterManager::UpdateBoosterCounts() {
  for (BoosterButton* button : Buttons()) button->ShowCount();
}

void BoosterManager::CheckLockStates() {
  const int levelReached = GetReachedLevel();
  for (BoosterButton* button : Buttons()) button->UpdateLock(levelReached);
}

void BoosterManager::EnableButtons() {
  for (BoosterButton* button : Buttons()) button->Free->Get<SpriteButton>()->EnableButton();
}

void BoosterManager::DisableButtons(bool useDisabledColorOfButton) {
  for (BoosterButton* button : Buttons())
    button->Free->Get<SpriteButton>()->DisableButton(useDisabledColorOfButton);
}

void BoosterManager::ItemClicked(InventoryItemType itemType) {
  const Level* level = LevelBuilder::ActiveLevel();
  if (ButtonsLocked || !level || IsBoardMoving() || !CanUseBoosters(*level)) return;
  if (OnItemClicked) OnItemClicked(itemType);
  if (InventoryHelper::Instance()->GetItemAmount(itemType) <= 0) return OfferRequested(*this, itemType);
  if (_currentState == BoosterState::Busy) return;  // another booster is in use
  const bool isSelected = _currentState == BoosterState::Selected && _selected == itemType;
  if (isSelected)
    SwitchToGamePlay();
  else
    Select(itemType);
}

// --- Selection ---

void BoosterManager::Select(InventoryItemType itemType) {
  if (auto* panel = SettingsPanel::Instance()) panel->DisableSettings();
  _currentState = BoosterState::Selected;
  _selected = itemType;
  if (auto* taps = BoosterTapListener::Instance()) taps->Host().SetActive(true);
  if (auto* taps = TapListener::Instance()) taps->Host().SetActive(false);
  if (auto* hints = HintManager::Instance()) _hintBlocker = hints->DisableHints();
  UpdateBoosterButtonDisplay();
  BoosterBackground->Show(itemType);
  if (BoosterButton* button = FindButton(itemType)) MarkSelected(*button);
}

void BoosterManager::MarkSelected(BoosterButton& selected) {
  SetButtonOrder(selected, SelectedButtonOrder, SelectedPictureOrder);
  const engine::Vec3 position = selected.Free->WorldPosition();
  BoosterUseParticle->SetWorldPosition({position.x, position.y, BoosterUseParticle->WorldPosition().z});
  BoosterUseParticle->SetActive(true);
  for (BoosterButton* button : Buttons())
    button->Free->Get<engine::BoxCollider>()->SetEnabled(button == &selected);
}

void BoosterManager::SetButtonOrder(BoosterButton& button, int buttonOrder, int pictureOrder) {
  const int orderOffset = button.Type == _tutorialBooster ? TutorialOrderOffset : 0;
  button.Free->Order = buttonOrder + orderOffset;
  button.Picture->Host().Order = pictureOrder + orderOffset;
}

void BoosterManager::UpdateBoosterButtonDisplay() {
  for (BoosterButton* button : Buttons()) SetButtonOrder(*button, ButtonOrder, PictureOrder);
}

void BoosterManager::SetButtonInFront(InventoryItemType itemType, bool inFront) {
  const engine::Layer layer = inFront ? engine::Layer::Dialogs : engine::Layer::UI;
  for (engine::Node* part : {FindButton(itemType)->Free.Get(), BoosterUseParticle.Get()})
    SortingTools::IncreaseSortingLayer(*part, layer, inFront ? TutorialOrderOffset : -TutorialOrderOffset);
  _tutorialBooster = inFront ? itemType : InventoryItemType::None;
  UpdateBoosterButtonDisplay();
}

void BoosterManager::HideSelection() {
  BoosterBackground->Hide();
  BoosterUseParticle->SetActive(false);
  UpdateBoosterButtonDisplay();
}

void BoosterManager::SwitchToGamePlay() {
  _currentState = BoosterState::InGamePlay;
  if (auto* panel = SettingsPanel::Instance()) panel->EnableSettings();
  if (auto* taps = BoosterTapListener::Instance()) taps->Host().SetActive(false);
  if (auto* taps = TapListener::Instance()) taps->Host().SetActive(true);
  _hintBlocker.Release();
  HideSelection();
  for (BoosterButton* button : Buttons()) button->Free->Get<engine::BoxCollider>()->SetEnabled(true);
}

bool BoosterManager::CancelSelection() {
  if (_currentState != BoosterState::Selected) return false;
  SwitchToGamePlay();
  return true;
}

void BoosterManager::CellTapped(Cell& cell) {
  Level* level = LevelBuilder::ActiveLevel();
  if (_currentState != BoosterState::Selected || !level) return;
  BoosterUse* use = BoosterUse::Of(_selected, *level);
  if (!use || !use->CanBeUsed(cell)) return;
  HideSelection();
  use->Start(*this, cell);
}

void BoosterManager::OnBoosterSpent() {
  _currentState = BoosterState::Busy;
  UpdateBoosterCounts();
  if (auto* taps = BoosterTapListener::Instance()) taps->Host().SetActive(false);
}

}  // namespace game
