#include "board/tessary_grid.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/match_finder.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "items/can_cast_shadow_component.h"
#include "items/collector_items_controller.h"
#include "items/combo_item.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "items/solid_color_item.h"
#include "items/special_item.h"
#include "play/score_manager.h"
#include "shell/log_manager.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Ref;

namespace {

uint64_t Frame() { return engine::Loop::CurrentFrame(); }

ICanShowCurrentlyUnderTap* GetHighlightable(const Cell& cell) {
  Item* item = cell.HasItem() ? cell.CurrentItem() : nullptr;
  return item && item->CanShowCurrentlyUnderTap() ? dynamic_cast<ICanShowCurrentlyUnderTap*>(item) : nullptr;
}

}  // namespace

TessaryGrid::TessaryGrid(Level& level, std::vector<Cell*> cells, int width, int height)
    : CurrentLevel(&level), Width(width), Height(height), _cells(std::move(cells)) {
  LogManager::Debug(LogTags::Grid, "Grid is ready w{0}xh{1}", Width, Height);
  for (Cell* cell : _cells) {
    cell->CurrentGrid = this;
    if (cell->Exists) _existingCells.push_back(cell);
  }
  _matchFinder = std::make_unique<MatchFinder>(*this);
}

TessaryGrid::~TessaryGrid() = default;

Cell* TessaryGrid::GetCellWithDirection(const Cell* source, Direction direction) const {
  const CellOffset step = ToOffset(direction);
  return source && step != CellOffset{} ? At(source->X + step.X, source->Y + step.Y) : nullptr;
}

std::optional<MatchGroup> TessaryGrid::GetMatch(Cell* cell) const {
  if (!cell || !cell->HasItem()) return std::nullopt;
  return cell->CurrentItem()->IsSpecialItem() ? _matchFinder->GetComboMatch(*cell)
                                              : _matchFinder->GetSingleMatch(*cell);
}

void TessaryGrid::PopulateAllMatchesIntoList(std::vector<MatchGroup>& container) const {
  _matchFinder->PopulateAllMatches(container);
}

void TessaryGrid::DisableHighlights() const {
  for (const Cell* cell : _existingCells)
    if (auto* shown = GetHighlightable(*cell)) shown->HideCurrentlyUnderTap();
}

void TessaryGrid::CreateSubItem(Item* subItem, Cell& cell) {
  if (!subItem) return;
  subItem->SetCurrentCell(&cell);
  subItem->OnSubItemCreated();
}

void TessaryGrid::AdminClickTool(Item* item, Cell* cell) {
  if (item) {
    item->ToBeExplodedBy = ExplodeReason::Hammer;
    item->InformToBeExplodedBySpecialItem(nullptr, Direction::None);
  }
  ExplodeCell(cell);
}

void TessaryGrid::UserPerfomedTouchOnCell(Cell* cell) {
  if (!cell) return;
  if (cell->HasCellItem()) return cell->CellItem()->PlayWrongMove();
  if (!cell->HasItem()) return;
  Item& item = *cell->CurrentItem();
  const bool canBeTapped = item.LatestExplode != Frame() && item.CanBeTapped();
  std::optional<MatchGroup> group = canBeTapped ? GetMatch(cell) : std::nullopt;
  if (group && item.IsSpecialItem()) {
    TapSpecialItem(*cell, item, *group);
  } else if (group && group->CanMatchExplode) {
    TapCubes(*cell, *group);
  } else {
    return item.PlayWrongMove();
  }
  CurrentLevel->ExplodeEnded();
  CurrentLevel->TouchOccured();
}

void TessaryGrid::TapCubes(Cell& cell, MatchGroup& group) {
  CurrentLevel->IncreaseMoveCount();
  for (Cell* exploding : group.AllCells) ExplodeCell(exploding, &group);
  ScoreManager::RaiseScore(group.Score);
}

void TessaryGrid::TapSpecialItem(Cell& cell, const Item& item, MatchGroup& group) {
  CurrentLevel->IncreaseMoveCount();
  if (item.CanRaiseScore()) ScoreManager::RaiseScore(group.Score);
  if (group.CanGenerateCombo)
    MergeIntoCombo(cell, group);
  else
    ExplodeCell(&cell);
}

// The special items of the group fly into the tapped cell and merge into a combo, which explodes there.
void TessaryGrid::MergeIntoCombo(Cell& clicked, const MatchGroup& group) {
  SpecialItem* combo = CurrentLevel->CurrentLevelBuilder->CreateComboItem(group, clicked.GetFrozenPosition());
  if (!combo) return;
  AudioManager::Play(AudioTag::ComboMerge, PlayMode::Frame);
  auto& merging = dynamic_cast<IComboItem&>(*combo);
  engine::Tween lastFlight;
  for (Cell* cell : group.AllCells) {
    Item* old = cell->CurrentItem();
    if (old) merging.AddScore(old->GetScore());
    cell->RemoveBubble();
    cell->SetCurrentItem(nullptr);
    if (!old) continue;
    auto& special = static_cast<SpecialItem&>(*old);
    special.DisplayComboHint(false);
    lastFlight = special.MoveToComboItem(clicked);
  }
  clicked.SetCurrentItem(combo);
  combo->StartRoutine(combo->StartAutoExplode(lastFlight));
}

bool TessaryGrid::ExplodeCell(Cell* cell, MatchGroup* group, bool forceSameFrame) {
  if (!cell) return false;
  if (cell->HasCellItem()) return cell->ExplodeCellItem();
  if (!cell->HasItem()) {
    cell->ShakeBubble();
    return false;
  }
  Item& item = *cell->CurrentItem();
  const MatchType sourceType = item.GetMatchType();
  if (!item.TryExplode(forceSameFrame)) {
    item.ToBeExplodedBy = ExplodeReason::None;
    cell->ShakeBubble();
    return false;
  }
  RemoveDestroyed(item, *cell, sourceType, group);
  return true;
}

// Removes a piece that a hit has destroyed. If it contained another piece, such as the content of a cage,
// that piece takes its place.
void TessaryGrid::RemoveDestroyed(Item& item, Cell& cell, MatchType sourceType, MatchGroup* group) {
  Item* subItem = item.ExtractSubItem();
  if (subItem) subItem->Host().SetParent(item.Host().Parent());
  CanCastShadowComponent::HideShadowIfPossible(cell);
  ++CurrentLevel->TotalExplodedItemCount;
  // A bubble pops together with a cube or a special item. Other pieces leave it on the cell.
  if (IsCube(item.GetItemType()) || item.IsSpecialItem())
    cell.RemoveBubble();
  else
    cell.ShakeBubble();

  if (group) {
    ExplodeInGroup(item, cell, sourceType, *group);
    CreateSubItem(subItem, cell);
  } else {
    ExplodeSingle(item, cell);
    CreateSubItem(subItem, cell);
    // The piece that was inside may cast a shadow. The cubes of a group have nothing inside.
    CanCastShadowComponent::CastShadowIfPossible(cell);
  }
}

void TessaryGrid::ExplodeSingle(Item& item, Cell& cell) {
  if (item.CanRaiseScore()) ScoreManager::RaiseScore(item.GetScore() + cell.GetBubbleScoreIfPossible());
  RemoveFromBoard(item, cell);
}

void TessaryGrid::ExplodeInGroup(Item& item, Cell& cell, MatchType sourceType, MatchGroup& group) {
  if (group.CanGenerateSpecialItem)
    MergeIntoSpecialItem(item, cell, group);
  else
    RemoveFromBoard(item, cell);
  group.Score += cell.GetBubbleScoreIfPossible();
  if (group.CanGenerateSpecialItem && &cell == group.ClickedCell) CreateSpecialItem(cell, group);
  HitNeighbours(cell, sourceType, group);
}

// Removes the piece from the board: it flies to its goal or to a collector, or explodes in place.
void TessaryGrid::RemoveFromBoard(Item& item, Cell& cell) {
  Level& level = *CurrentLevel;
  const ItemType goalType = item.GetItemType();
  auto* collectors = CollectorItemsController::Instance();
  if (level.CanBeCollected(goalType) && item.CanBeCollectedWithAnimation()) {
    item.StartCollect();
  } else if (IsCube(goalType) && collectors && collectors->CanBeCollected(item.GetMatchType())) {
    item.StartCollectToItem(&cell, false);
  } else {
    // The count of special items never decreases, because the end of the level checks whether any were
    // created.
    if (!item.IsSpecialItem()) level.DecreaseItemCountOnGrid(goalType);
    if (level.CanBeCollected(goalType)) level.DecreaseGoal(goalType);
    item.StartExplode();
  }
  cell.SetCurrentItem(nullptr);
}

void TessaryGrid::MergeIntoSpecialItem(Item& item, Cell& cell, const MatchGroup& group) {
  CurrentLevel->DecreaseGoal(item.GetItemType());
  static_cast<SolidColorItem&>(item).MoveToSpecialItem(*group.ClickedCell);
  cell.SetCurrentItem(nullptr);
}

void TessaryGrid::CreateSpecialItem(Cell& cell, const MatchGroup& group) {
  SpecialItem* special = CurrentLevel->CurrentLevelBuilder->CreateSpecialItem(
      group.SpecialItemType, group.MatchType, cell.GetFrozenPosition(), cell);
  if (!special) return;
  cell.SetCurrentItem(special);
  CanCastShadowComponent::CastShadowIfPossible(cell);
  special->PlaySpecialItemCreationAnimation();
  AudioManager::Play(AudioTag::ItemSpecialCreate, PlayMode::Frame);
}

// Hits the pieces next to a cell of the group: first those in the neighbouring cells, then those that cover
// neighbouring cells.
void TessaryGrid::HitNeighbours(Cell& cell, MatchType sourceType, MatchGroup& group) {
  for (Cell* neighbour : cell.GetCachedNeigbours()) {
    if (neighbour->HasCellItem() || !neighbour->HasItem()) continue;
    Item& item = *neighbour->CurrentItem();
    const bool wasJustReleased = item.MasterItemExplode == Frame();  // from a cage or a wall
    if (!wasJustReleased) HitNeighbour(*neighbour, item, sourceType, group);
  }
  for (Cell* neighbour : cell.GetCachedNeigbours())
    if (Item* cover = neighbour->CellItem()) HitNeighbour(*neighbour, *cover, sourceType, group);
}

// Hits a piece next to the group, if it reacts to explosions next to it. The piece's points are added to
// those of the group instead of being scored separately.
void TessaryGrid::HitNeighbour(Cell& cell, Item& item, MatchType sourceType, MatchGroup& group) {
  if (group.AllCells.Contains(&cell) || !item.CanExplodeDueToExplodeInNeigbour(sourceType)) return;
  const Ref<Item> hit = item;
  item.PreventRaiseScore();
  item.InformToBeExplodedByMatch(sourceType);
  ExplodeCell(&cell);
  // A destroyed piece returns to its pool or exists until the end of the frame, so `item` is still valid.
  const bool isGone = !hit || !hit->CurrentCell();
  if (isGone || (item.CanGenerateScoreOnEachTryExplode() && item.CanGenerateScoreThisTurn()))
    group.Score += item.GetScore();
  item.AllowRaiseScore();
}

}  // namespace game
