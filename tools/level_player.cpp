#include "level_player.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "board/cell.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "items/collector_items_controller.h"
#include "items/disco_ball_item.h"

namespace game {
namespace {

// Values of hitting a piece that counts for a goal, a piece below a duck, a piece next to either of them
// (because the new cubes there may match better), and any other cube.
constexpr double GoalWorth = 4, BelowDuckWorth = 3, NeighbourWorth = 0.5, OtherCubeWorth = 0.3;
// Factor for the value of a special item that a move creates. It is below 1 because using the special item
// costs another move.
constexpr double NewItemFactor = 0.5;
// Players don't always find the best move, so each estimate is multiplied by a random factor between this one
// and 1.
constexpr double MinGuessFactor = 0.7;

using HitArea = LevelPlayer::HitArea;

HitArea GetHitAreaOfCombo(ItemType combo) {
  switch (combo) {
    case ItemType::DoubleRocket:
      return {.Rows = 0, .Columns = 0};
    case ItemType::RocketAndBomb:
      return {.Rows = 1, .Columns = 1};
    case ItemType::DoubleBomb:
      return {.Square = 3};
    default:
      return {.Square = MaxBoardSize};
  }
}

// Returns the cells that a bomb or rocket hits. Vertical rockets are recognised by their shadow, because
// horizontal ones have none.
HitArea GetHitArea(const Item& item) {
  if (item.GetItemType() == ItemType::Bomb) return {.Square = 1};
  return item.CanCastShadow() ? HitArea{.Columns = 0} : HitArea{.Rows = 0};
}

// Whether the piece in the cell is a duck or a ufo, which leave the board from its lowest cells.
bool IsDuck(const Cell& cell) {
  const ItemType type = cell.HasItem() ? cell.CurrentItem()->GetItemType() : ItemType::None;
  return type == ItemType::Duck || type == ItemType::GiantDuck || type == ItemType::Ufo;
}

// Returns the item that a hit on the cell strikes first: the item that covers the cell or, without one, the
// piece.
const Item* GetOutermostItem(const Cell& cell) {
  if (cell.HasCellItem()) return cell.CellItem();
  return cell.HasItem() ? cell.CurrentItem() : nullptr;
}

// Returns the type of goal that a hit on a piece counts for. Some pieces release others, as a hat releases
// carrots.
ItemType GoalOf(ItemType type) {
  switch (type) {
    case ItemType::MagicHat:
      return ItemType::Carrot;
    case ItemType::BirdHouse:
      return ItemType::Bird;
    case ItemType::Fish:
      return ItemType::Bubble;
    case ItemType::BalloonGenerator:
      return ItemType::Balloon;
    default:
      return type;
  }
}

// Whether blasters or walls still collect cubes of that colour.
bool IsCollected(MatchType color) {
  const auto* collectors = CollectorItemsController::Instance();
  return collectors && collectors->CanBeCollected(color);
}

// Whether a hit on the piece, or on one inside it, counts for a goal. Ignores cubes, which have values of
// their own, and walls, which can't be hit.
bool CountsForGoal(const Level& level, const Item* item) {
  const ItemType type = item ? item->GetItemType() : ItemType::None;
  if (type == ItemType::None || type == ItemType::Wall || IsCube(type)) return false;
  return level.CanBeCollected(GoalOf(type)) || CountsForGoal(level, item->GetSubItem());
}

bool IsTarget(const Level& level, const Cell& cell) {
  if (cell.HasCellItem()) return CountsForGoal(level, cell.CellItem());
  if (cell.HasBubble && level.CanBeCollected(ItemType::Bubble)) return true;
  return cell.HasItem() && !IsDuck(cell) && CountsForGoal(level, cell.CurrentItem());
}

}  // namespace

bool LevelPlayer::HitArea::Contains(int x, int y) const {
  return std::abs(y) <= Rows || std::abs(x) <= Columns || std::max(std::abs(x), std::abs(y)) <= Square;
}

Cell* LevelPlayer::ChooseCell(const Level& level) {
  RateCells(level);
  std::uniform_real_distribution<double> guess(MinGuessFactor, 1);
  Cell* best = nullptr;
  double bestWorth = 0;
  for (Cell* cell : level.CurrentGrid->WalkOnExistings()) {
    if (cell->HasCellItem() || !cell->HasItem() || !cell->CurrentItem()->CanBeTapped()) continue;
    const auto group = level.CurrentGrid->GetMatch(cell);
    const double worth = group ? guess(_random) * WorthOfTap(*group) : 0;
    if (worth <= bestWorth) continue;
    bestWorth = worth;
    best = cell;
  }
  return best;
}

double& LevelPlayer::Worth(const Cell& cell) { return _worth[size_t(cell.X * MaxBoardSize + cell.Y)]; }

void LevelPlayer::RateCells(const Level& level) {
  _worth.fill(0);
  for (Cell* cell : level.CurrentGrid->WalkOnExistings()) {
    if (IsDuck(*cell))
      for (Cell* below = cell->FirstExistingBottomCell; below; below = below->FirstExistingBottomCell)
        AddWorth(*below, BelowDuckWorth);
    if (IsTarget(level, *cell)) AddWorth(*cell, GoalWorth);
    const Item* item = GetOutermostItem(*cell);
    if (!item || !IsCube(item->GetItemType())) continue;
    const bool countsForGoal = level.CanBeCollected(item->GetItemType()) || IsCollected(item->GetMatchType());
    Worth(*cell) += countsForGoal ? GoalWorth : OtherCubeWorth;
  }
}

void LevelPlayer::AddWorth(Cell& cell, double worth) {
  Worth(cell) += worth;
  for (const Cell* neigbour : cell.GetCachedNeigbours(true)) Worth(*neigbour) += NeighbourWorth;
}

double LevelPlayer::WorthOfTap(const MatchGroup& group) {
  const Cell& clicked = *group.ClickedCell;
  const Item& item = *clicked.CurrentItem();
  if (!item.IsSpecialItem()) return group.CanMatchExplode ? WorthOfCubes(group) : 0;
  if (group.CanGenerateCombo) return WorthOfArea(clicked, GetHitAreaOfCombo(group.ComboType));
  const auto* ball = dynamic_cast<const DiscoBallItem*>(&item);
  return ball ? WorthOfColor(*clicked.CurrentGrid, ball->EffectiveItemType)
              : WorthOfArea(clicked, GetHitArea(item));
}

double LevelPlayer::WorthOfCubes(const MatchGroup& group) {
  std::set<const Cell*> hit(group.AllCells.begin(), group.AllCells.end());
  for (Cell* cell : group.AllCells)
    for (const Cell* neigbour : cell->GetCachedNeigbours(false))
      if (const Item* item = GetOutermostItem(*neigbour);
          item && item->CanExplodeDueToExplodeInNeigbour(group.MatchType))
        hit.insert(neigbour);
  double worth = group.CanGenerateSpecialItem ? NewItemFactor * WorthOfNewItem(group) : 0;
  for (const Cell* cell : hit) worth += Worth(*cell);
  return worth;
}

double LevelPlayer::WorthOfNewItem(const MatchGroup& group) {
  const Cell& cell = *group.ClickedCell;
  if (group.SpecialItemType == ItemType::DiscoBall) return WorthOfColor(*cell.CurrentGrid, group.MatchType);
  if (group.SpecialItemType == ItemType::Bomb) return WorthOfArea(cell, {.Square = 1});
  return WorthOfArea(cell, {.Rows = 0, .Columns = 0}) / 2;  // horizontal or vertical, at random
}

double LevelPlayer::WorthOfArea(const Cell& from, HitArea area) {
  double worth = 0;
  for (const Cell* cell : from.CurrentGrid->WalkOnExistings())
    if (area.Contains(cell->X - from.X, cell->Y - from.Y)) worth += Worth(*cell);
  return worth;
}

double LevelPlayer::WorthOfColor(const TessaryGrid& grid, MatchType color) {
  double worth = 0;
  for (const Cell* cell : grid.WalkOnExistings())
    if (cell->HasItem() && cell->CurrentItem()->GetMatchType() == color) worth += Worth(*cell);
  return worth;
}

}  // namespace game
