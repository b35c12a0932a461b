#include "play/booster_manager.h"

#include "board/booster_tap_listener.h"
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "dialogs/buy_resources_dialog.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "items/collector_items_controller.h"
#include "items/item.h"
#include "play/anvil_booster.h"
#include "play/booster_use.h"
#include "play/booster_use_background_panel.h"
#include "play/boxing_glove_booster.h"
#include "play/hammer_booster_2d.h"
#include "play/settings_panel.h"
#include "play/tutorial_manager.h"
#include "shell/sorting_tools.h"
#include "store/sales_data.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button.h"

namespace game {
namespace {

const engine::Register<BoosterManager> registered{"BoosterManager"};

using BoosterState = BoosterManager::BoosterState;

// In the order of the buttons; the paint brush has none.
struct Booster {
  InventoryItemType Type;
  BoosterState State;
  int UnlockLevel;
};
constexpr Booster boosters[] = {{InventoryItemType::Hammer, BoosterState::InHammer, 10},
                                {InventoryItemType::Anvil, BoosterState::InAnvil, 17},
                                {InventoryItemType::BoxingGlove, BoosterState::InBoxingGlove, 13},
                                {InventoryItemType::Dice, BoosterState::InShuffle, 20},
                                {InventoryItemType::PaintBrush, BoosterState::InPaintBrushState, 0}};

// The selected button lies over the dark sheet, all others below it.
constexpr int ButtonOrder = 20, PictureOrder = 21;
constexpr int SelectedButtonOrder = 301, SelectedPictureOrder = 302;
constexpr int TutorialLift = 1000;

const Booster* Find(InventoryItemType type) {
  const auto found = std::ranges::find(boosters, type, &Booster::Type);
  return found == std::end(boosters) ? nullptr : &*found;
}

bool IsBoardMoving() {
  return FallManager::AreFallsBlocked() || FallManager::AreThereFallingItems() ||
         FallManager::AreThereMechanicAnimations();
}

bool CanStillBeUsed(const Level& level) {
  return level.MovesLeft() > 0 && !level.LevelWon() && !level.IsGoalsCompleted() &&
         !CollectorItemsController::AreCollectorsWaiting();
}

}  // namespace

void BoosterManager::Describe(engine::Fields& fields) {
  fields("BoosterButtons", BoosterButtons);
  fields("BoosterAmounts", BoosterAmounts);
  fields("LockImages", LockImages);
  fields("BoosterImages", BoosterImages);
  fields("AllButtons", AllButtons);
  fields("BoosterUseParticle", BoosterUseParticle);
  fields("BoosterBackground", BoosterBackground);
  fields("Hammer2D", Hammer2D);
  fields("Anvil", Anvil);
  fields("BoxingGlove", BoxingGlove);
  fields("Dice", Dice);
  fields("PaintBrush", PaintBrush);
  fields("HammerStartPosition", HammerStartPosition);
  fields("PaintBrushStartPosition", PaintBrushStartPosition);
  fields.Action("HammerClicked", [this] { ItemClicked(InventoryItemType::Hammer); });
  fields.Action("AnvilClicked", [this] { ItemClicked(InventoryItemType::Anvil); });
  fields.Action("BoxingGloveClicked", [this] { ItemClicked(InventoryItemType::BoxingGlove); });
  fields.Action("ShuffleClicked", [this] { ItemClicked(InventoryItemType::Dice); });
}

void BoosterManager::OnStart() {
  CheckLockStates();
  UpdateBoosterCounts();
}

void BoosterManager::SceneReloadedSetups() {
  if (_currentState != BoosterState::InGamePlay) SwitchToGamePlay();
  UpdateBoosterCounts();
}

// --- The buttons ---

void BoosterManager::UpdateBoosterCounts() {
  const auto* inventory = InventoryHelper::Instance();
  for (size_t i = 0; i < BoosterAmounts.size(); ++i)
    BoosterAmounts[i]->SetText(FormatCount(inventory ? inventory->GetItemAmount(boosters[i].Type) : 0));
}

std::string BoosterManager::FormatCount(int count) { return count > 0 ? std::to_string(count) : "+"; }

void BoosterManager::CheckLockStates() {
  const auto* levels = LevelHelper::Instance();
  const int reached = TutorialManager::ForceShowTutorials ? LevelBuilder::Opened->LevelNo
                      : levels                            ? levels->GetHighestLevelUserWon() + 1
                                                          : 1;
  for (size_t i = 0; i < BoosterButtons.size(); ++i) {
    const bool locked = reached < boosters[i].UnlockLevel;
    BoosterButtons[i]->SetActive(!locked);
    LockImages[i]->SetActive(locked);
  }
}

void BoosterManager::EnableButtons() {
  for (auto& button : AllButtons) button->EnableButton();
}

void BoosterManager::DisableButtons(bool useDisabledColorOfButton) {
  for (auto& button : AllButtons) button->DisableButton(useDisabledColorOfButton);
}

void BoosterManager::ItemClicked(InventoryItemType itemType) {
  const Level* level = LevelBuilder::ActiveLevel();
  const Booster* booster = Find(itemType);
  if (ButtonsLocked || !level || !booster || IsBoardMoving()) return;
  if (OnItemClicked) OnItemClicked(itemType);
  if (!CanStillBeUsed(*level)) return;
  if (InventoryHelper::Instance()->GetItemAmount(itemType) <= 0)
    return CreateNotEnoughResourcesDialog(itemType);
  if (_currentState == BoosterState::Busy) return;
  if (booster->State == _currentState)
    SwitchToGamePlay();
  else
    SwitchToBoosterState(itemType, booster->State);
}

// What was bought is selected at once.
void BoosterManager::CreateNotEnoughResourcesDialog(InventoryItemType itemType) {
  auto* dialogs = DialogManager::Instance();
  auto* dialog = dialogs ? dialogs->ShowDialog<BuyResourcesDialog>("BuyResourcesDialog") : nullptr;
  if (!dialog) return;
  dialog->SetResourceItem(itemType, SalesData::GetBoosterPackage(itemType),
                          [self = engine::Ref(*this)](InventoryItemType bought) {
                            if (!self) return;
                            self->UpdateBoosterCounts();
                            if (bought != InventoryItemType::None) self->ItemClicked(bought);
                          });
}

// --- A selection ---

void BoosterManager::SwitchToBoosterState(InventoryItemType itemType, BoosterState state) {
  if (auto* panel = SettingsPanel::Instance()) panel->DisableSettings();
  _currentState = state;
  if (auto* taps = BoosterTapListener::Instance()) taps->Host().SetActive(true);
  if (auto* taps = TapListener::Instance()) taps->Host().SetActive(false);
  if (auto* hints = HintManager::Instance()) _hints = hints->DisableHints();
  UpdateBoosterButtonDisplay();
  BoosterBackground->Show(itemType);
  if (const size_t slot = size_t(Find(itemType) - boosters); slot < BoosterButtons.size()) MarkSelected(slot);
}

void BoosterManager::MarkSelected(size_t slot) {
  SortButton(slot, SelectedButtonOrder, SelectedPictureOrder);
  const engine::Vec3 place = BoosterButtons[slot]->WorldPosition();
  BoosterUseParticle->SetWorldPosition({place.x, place.y, BoosterUseParticle->WorldPosition().z});
  BoosterUseParticle->SetActive(true);
  for (size_t i = 0; i < BoosterButtons.size(); ++i)
    if (auto* box = BoosterButtons[i]->Get<engine::Box>()) box->SetEnabled(i == slot);
}

void BoosterManager::SortButton(size_t slot, int buttonOrder, int pictureOrder) {
  const int lift = int(slot) == _liftedSlot ? TutorialLift : 0;
  BoosterButtons[slot]->Order = buttonOrder + lift;
  BoosterImages[slot]->Host().Order = pictureOrder + lift;
}

void BoosterManager::UpdateBoosterButtonDisplay() {
  for (size_t i = 0; i < BoosterButtons.size(); ++i) SortButton(i, ButtonOrder, PictureOrder);
}

void BoosterManager::LiftButton(int slot, bool up) {
  const engine::Layer layer = up ? engine::Layer::Dialogs : engine::Layer::UI;
  for (engine::Node* part : {BoosterButtons[size_t(slot)].Get(), BoosterUseParticle.Get()})
    SortingTools::IncreaseSortingLayer(*part, layer, up ? TutorialLift : -TutorialLift);
  _liftedSlot = up ? slot : -1;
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
  _hints.Release();
  HideSelection();
  for (auto& button : BoosterButtons)
    if (auto* box = button->Get<engine::Box>()) box->SetEnabled(true);
}

bool BoosterManager::ShouldCancellSelectedItem() {
  if (_currentState == BoosterState::Busy || _currentState == BoosterState::InGamePlay) return false;
  SwitchToGamePlay();
  return true;
}

void BoosterManager::CellTapped(Cell& cell) {
  if (_currentState == BoosterState::Busy || _currentState == BoosterState::InGamePlay) return;
  if (!BoosterUse::CanBeUsed(_currentState, cell)) return;
  HideSelection();
  if (Level* level = LevelBuilder::ActiveLevel())
    level->Host().GetOrAdd<BoosterUse>().Start(*this, _currentState, cell);
}

void BoosterManager::BeginUse() {
  _currentState = BoosterState::Busy;
  UpdateBoosterCounts();
  if (auto* taps = BoosterTapListener::Instance()) taps->Host().SetActive(false);
}

}  // namespace game
