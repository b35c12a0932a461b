#include "items/generator_based_item.h"

#include <algorithm>
#include <array>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "items/item_resources_manager.h"

namespace game {
namespace {

constexpr uint64_t RefreshIntervalFrames = 10;

// Returns how suitable a cell is as a target, from 0 (unsuitable) to 3 (best).
int GetTargetRank(const Cell& cell) {
  if (cell.HasCellItem()) return 0;
  if (!cell.HasItem()) return 1;
  const Item& item = *cell.CurrentItem();
  const ItemType type = item.GetItemType();
  const bool canBeReplaced = IsCube(type) && type != ItemType::SolidColor6;  // orange cubes always stay
  if (!canBeReplaced || item.ToBeExplodedBy == ExplodeReason::Disco) return 0;
  return item.IsMoving() || cell.IsFilling ? 2 : 3;
}

}  // namespace

void GeneratorBasedItem::OnItemCreated(Level& level) {
  Item::OnItemCreated(level);
  ItemResourcesManager::Instance()->InitItem(GenerateItemType());  // avoids a delay during play
  ItemGeneratorController::Instance()->Generators.emplace_back(*this);
}

int& GeneratorBasedItem::IncomingFireworksRocketCount() {
  return ItemGeneratorController::Instance()->IncomingRockets;
}

int GeneratorBasedItem::GetLayerCount() const { return CurrentLevel->CanGenerateCount(GenerateItemType()); }

bool GeneratorBasedItem::TryExplode(bool forceSameFrame) {
  if (!AlreadyHit(forceSameFrame)) StartRoutine(GenerateItems());
  return false;
}

// Throws one piece in the next frame, if the goal still needs one.
engine::Routine GeneratorBasedItem::GenerateItems() {
  if (_ignoresHits) co_return;
  _ignoresHits = true;
  co_await engine::NextFrame();
  const ItemType type = GenerateItemType();
  const int needed = CurrentLevel->CanGenerateCount(type);
  if (needed <= 0) co_return;  // the generator ignores hits from now on
  if (needed == 1) ItemGeneratorController::Instance()->SleepGenerators();
  if (Cell* target = ItemGeneratorController::Instance()->GetRandomCell()) {
    CurrentLevel->IncreaseItemCountOnGrid(type);
    target->ReserveForItem(type);
    PlayThrowAnimation(*target);
  }
  _ignoresHits = false;
}

// Puts the thrown piece into the cell. If the cell is no longer suitable, returns another one, to which the
// piece flies on. If there is no other cell, the piece is lost, and the next hit throws a new one.
Cell* GeneratorBasedItem::OnThrowAnimationComplete(Cell& target) {
  const ItemType thrownType = GenerateItemType();
  if (GetTargetRank(target) > 0) {
    target.ApplyReservedItem();
  } else {
    target.CancelReservation();
    if (Cell* other = ItemGeneratorController::Instance()->GetRandomCell()) {
      other->ReserveForItem(thrownType);
      return other;
    }
  }
  // The flying piece is no longer counted, because it has either landed or found no suitable cell. If it has
  // landed, the new piece in the cell has already been added to the count.
  CurrentLevel->DecreaseItemCountOnGrid(thrownType);
  return nullptr;
}

void ItemGeneratorController::SleepGenerators() {
  for (const engine::Ref<GeneratorBasedItem>& generator : std::exchange(Generators, {}))
    if (generator) generator->Sleep();
}

void ItemGeneratorController::FindCandidates() {
  std::array<CellList, 4> ranked;
  for (Cell* cell : CurrentLevelNode()->Get<Level>()->CurrentGrid->WalkOnExistings())
    if (!cell->ReservedForGeneratorItem()) ranked[size_t(GetTargetRank(*cell))].push_back(cell);
  _candidates.clear();
  for (size_t rank = 1; rank < ranked.size(); ++rank) {  // cells of rank 0 are unsuitable
    engine::Random::Gameplay().Shuffle(ranked[rank]);
    for (Cell* cell : ranked[rank]) _candidates.push_back(cell);
  }
}

// Removes the returned cell from the candidates, so that no other piece is thrown to it.
Cell* ItemGeneratorController::GetRandomCell() {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (_latestFrame == 0 || frame > _latestFrame + RefreshIntervalFrames) {
    _latestFrame = frame;
    FindCandidates();
  }
  while (!_candidates.empty()) {
    Cell* cell = _candidates.back();
    _candidates.pop_back();
    // Skip cells that have become unsuitable since FindCandidates.
    if (GetTargetRank(*cell) > 0 && !cell->ReservedForGeneratorItem()) return cell;
  }
  return nullptr;
}

}  // namespace game
