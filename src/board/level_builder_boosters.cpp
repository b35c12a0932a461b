// Special items that are dropped onto the board: chosen before the level, won with crowns, or part of an
// offer.
#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "board/tessary_grid.h"
#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"
#include "engine/guard.h"
#include "engine/random.h"
#include "engine/visual_tweens.h"
#include "items/can_cast_shadow_component.h"
#include "items/solid_color_item.h"
#include "items/special_item.h"
#include "play/particle_pool.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Ease;
using engine::Ref;

namespace {

constexpr float TutorialDropSpeedFactor = 100;
// Time from the start of a drop until the piece lands.
constexpr float DropSeconds = 0.38f;

constexpr int HammerTutorialLevel = 10;

// Returns the cells that can take a special item: first ordinary ones, then cubes whose group would create a
// special item, then cells that a tutorial needs. Within each of these sets, the order is random.
std::vector<Cell*> FindDropCells(const TessaryGrid& grid, const LevelBuilder::SelectedItems& items) {
  std::vector<Cell*> dropCells, hintedCells, avoidedCells;
  for (Cell* cell : grid.WalkOnExistings()) {
    if (!cell->HasItem() || cell->HasCellItem() || !cell->CurrentItem()->CanBeReplacedByPreLevelBooster())
      continue;
    const auto* cube = dynamic_cast<const SolidColorItem*>(cell->CurrentItem());
    if (std::ranges::find(items.Avoided, cell) != items.Avoided.end())
      avoidedCells.push_back(cell);
    else if (cube && cube->IsHinted())
      hintedCells.push_back(cell);
    else
      dropCells.push_back(cell);
  }
  for (std::vector<Cell*>* cells : {&dropCells, &hintedCells, &avoidedCells})
    engine::Random::Gameplay().Shuffle(*cells);
  dropCells.insert(dropCells.end(), hintedCells.begin(), hintedCells.end());
  dropCells.insert(dropCells.end(), avoidedCells.begin(), avoidedCells.end());
  return dropCells;
}

// Returns the time from the start of the previous drop to that of drop number `index`. The drops get faster.
float DelayBeforeDrop(size_t index) { return index == 0 ? 0 : std::max(0.25f, 0.4f - 0.03f * float(index)); }

// Returns the colour for a disco ball that replaces the piece in this cell.
MatchType ColorForCell(const Cell& cell) {
  const MatchType color = cell.CurrentItem()->GetMatchType();
  return color != MatchType::None ? color : MatchType(engine::Random::Gameplay().Range(0, MatchTypeCount));
}

// Puts a special item into the cell, in place of the old piece.
void Land(SpecialItem& special, Cell& cell, const LevelBuilder::SelectedItems& items) {
  const Ref<Item> old = cell.CurrentItem();
  cell.SetCurrentItem(&special);
  if (old) old->RemoveSelf();
  CanCastShadowComponent::CastShadowIfPossible(cell);
  if (!items.HasTutorial) {
    if (items.PlayParticle)
      ParticlePool::PlayParticle(&ParticlePool::SpecialItemPlaceParticle, cell.GetFrozenPosition());
    AudioManager::Play(AudioTag::SpecialItemPlace, PlayMode::Frame);
  }
}

// Animates the drop of a special item onto the board. The cell keeps its old piece until the item lands.
engine::Tween Drop(SpecialItem& special, Cell& cell, const LevelBuilder::SelectedItems& items) {
  engine::Node& node = special.Host();
  special.BringToFront();
  node.SetScale(3.5f);
  engine::Sequence drop(special);
  drop.Append(engine::ScaleTo(node, 0.7f, DropSeconds).SetEase(Ease::InCubic));
  drop.Append(engine::ScaleTo(node, 1.15f, 0.1f).SetEase(Ease::OutSine));
  drop.Append(engine::ScaleTo(node, 0.925f, 0.1f).SetEase(Ease::InOutSine));
  drop.Append(engine::ScaleTo(node, 1, 0.1f).SetEase(Ease::InOutSine));
  for (engine::Sprite* sprite : node.GetAllInChildren<engine::Sprite>()) {
    const float alpha = sprite->Color.A;
    sprite->Color.A = 0;
    drop.Insert(0.01f, engine::FadeTo(*sprite, alpha, DropSeconds).SetEase(Ease::InOutSine));
  }
  drop.InsertCallback(DropSeconds, [piece = Ref(special), target = Ref(cell), items] {
    if (piece && target) Land(*piece, *target, items);
  });
  return drop;
}

}  // namespace

// Starts to drop special items onto the board: those that the player chose before the level, and those won
// with crowns. `tutorialCells`: cells that the level's tutorial needs; they are avoided even if the tutorial
// isn't shown.
void LevelBuilder::PopulateSelectedPreLevelItems(std::vector<Cell*> tutorialCells, bool hasTutorial) {
  SelectedItems items{.Paid = std::exchange(_currentLevel->Attempt.SpecialItems, {}),
                      .Avoided = std::move(tutorialCells),
                      .HasTutorial = hasTutorial};
  SpecialItemsRequested(*_currentLevel, items);  // subscribers add the free items
  if (items.Paid.empty() && items.Free.empty()) return;
  // The hammer tutorial needs the piece in this cell.
  if (_currentLevel->Attempt.LevelNo == HammerTutorialLevel)
    items.Avoided.push_back(_currentLevel->CurrentGrid->At(4, 0));
  CreateSelectedSpecialItems(items);
}

void LevelBuilder::CreateSelectedSpecialItems(const SelectedItems& items) {
  std::vector<ItemType> types = items.Free;
  types.insert(types.end(), items.Paid.begin(), items.Paid.end());
  const std::vector<Cell*> dropCells = FindDropCells(*_currentLevel->CurrentGrid, items);
  const size_t count = std::min(types.size(), dropCells.size());

  engine::Sequence drops(*_currentLevel);
  float start = 0;
  for (size_t i = 0; i < count; ++i) {
    Cell& cell = *dropCells[i];
    SpecialItem* special = CreateSpecialItem(types[i], ColorForCell(cell), cell.GetFrozenPosition(), cell);
    if (!special) continue;
    LogManager::Debug(LogTags::LevelBuilder, "Populating prelevel item:{0} ", Name(types[i]));
    start += DelayBeforeDrop(i);
    drops.Insert(start, Drop(*special, cell, items));
    const bool isPaid = i >= items.Free.size();
    if (isPaid) SpendSpecialItem(types[i]);
  }
  if (items.HasTutorial) drops.SetSpeed(TutorialDropSpeedFactor);
  auto* taps = TapListener::Instance();
  StartRoutine(BlockBoardDuring(drops, taps ? taps->IncreaseBlockRequests() : engine::Hold(),
                                FallManager::IncreaseWaitingFallBlocker()));
}

// Keeps both holds until the movement has ended.
engine::Routine LevelBuilder::BlockBoardDuring(engine::Tween movement, engine::Hold taps,
                                               engine::Hold falls) {
  co_await movement;
}

// Takes a special item from the player's inventory. If the disk is full, the player gets the item for free.
void LevelBuilder::SpendSpecialItem(ItemType type) {
  const auto booster = std::ranges::find(BoosterKinds(), type, &BoosterKind::Piece);
  if (booster == BoosterKinds().end()) return;
  bool paid = false;
  engine::RunGuarded("LevelBuilder", [&] {
    paid = InventoryHelper::Instance()->SpendItemIfPossible(booster->Type, 1, true);
  });
  if (!paid) return;
  LogManager::Debug(LogTags::LevelBuilder, "Paid prelevel item:{0} ", Name(type));
  Level::BoosterSpent(*_currentLevel, booster->Type);
}

}  // namespace game
