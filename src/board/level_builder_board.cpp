// Builds the board from a stored level: cells and their pieces, columns, goals, and where new pieces enter.
#include <algorithm>

#include "board/border_builder.h"
#include "board/cell.h"
#include "board/item_group.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/level_helper.h"
#include "engine/collider.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "items/can_cast_shadow_component.h"
#include "items/item.h"
#include "levels/item_catalogue.h"
#include "levels/level_limits.h"
#include "play/shake_animation.h"
#include "play/tessary_top_panel.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr int MaxExtraMoves = 99;

Cell* ExistingCellAt(const TessaryGrid& grid, int x, int y) {
  Cell* cell = grid.At(x, y);
  return cell && cell->Exists ? cell : nullptr;
}

// Sets the neighbours that each cell has in its column.
void LinkColumns(const TessaryGrid& grid) {
  for (Cell* cell : grid.WalkOnExistings()) {
    cell->JustBelowCell = ExistingCellAt(grid, cell->X, cell->Y - 1);
    cell->JustAboveCell = ExistingCellAt(grid, cell->X, cell->Y + 1);
    for (int y = cell->Y - 1; y >= 0 && !cell->FirstExistingBottomCell; --y)
      cell->FirstExistingBottomCell = ExistingCellAt(grid, cell->X, y);
    cell->IsFloor = !cell->FirstExistingBottomCell;
  }
}

// Returns the topmost cell of each column.
std::vector<Cell*> FindTopCells(const TessaryGrid& grid) {
  std::vector<Cell*> topCells;
  for (Cell* cell : grid.WalkOnExistings()) {  // column by column, from the bottom up
    const bool isSameColumn = !topCells.empty() && topCells.back()->X == cell->X;
    if (isSameColumn)
      topCells.back() = cell;
    else
      topCells.push_back(cell);
  }
  return topCells;
}

// Lets the group supply new pieces for its columns.
void AddFillGroup(const ItemGroup& group, const std::vector<Cell*>& topCells) {
  const std::vector<int>& columns = group.DropPosList;  // empty for all
  for (Cell* cell : topCells) {
    if (!columns.empty() && std::ranges::find(columns, cell->X) == columns.end()) continue;
    if (group.IsIntervalGroup())
      cell->AddIntervalGroupId(group.GroupId);
    else
      cell->AddFillGroupId(group.GroupId, group.Ratio);
  }
}

// Returns the scores needed for the stars. Each star needs a higher score than the previous one, so that each
// has its own place on the score bar.
std::array<int, 3> StarScores(const LevelMetaData& record) {
  std::array<int, 3> scores{};
  int minScore = 1;
  for (size_t i = 0; i < scores.size(); ++i) {
    const int storedScore = i < record.Stars.size() ? record.Stars[i] : 0;
    scores[i] = std::max(storedScore, minScore);
    if (scores[i] != storedScore)
      LogManager::Error(LogTags::LevelBuilder, "The score for star {0} is too low: {1}", i + 1, storedScore);
    minScore = scores[i] + 1;
  }
  return scores;
}

// Returns the number of moves for the attempt, including the extra moves of the league, which can be
// negative. If less than half of the level's moves would remain, the extra moves are ignored.
int MovesOf(const LevelMetaData& record, const Attempt& attempt) {
  const int moves = record.MoveCount + std::min(attempt.ExtraMoves, MaxExtraMoves);
  if (moves * 2 >= record.MoveCount) return moves;
  LogManager::Error(LogTags::LevelBuilder, "Too few moves for level {0}: {1}", attempt.LevelNo, moves);
  return record.MoveCount;
}

}  // namespace

const CellMetaData& LevelBuilder::CellData(int x, int y) const {
  const LevelMetaData& record = *_currentLevelMetaData;
  return record.CellList[record.CellIndex(x, y)];
}

const TiledObjectMetaData& LevelBuilder::ObjectAt(int x, int y) const {
  static const TiledObjectMetaData none;
  const auto& object = CellData(x, y).TiledObject;
  return object ? *object : none;
}

GroupId LevelBuilder::GroupAt(int x, int y) const { return AsGroupId(TiledEditorId(ObjectAt(x, y).Id)); }

void LevelBuilder::CreateAndSetCurrentLevel(Attempt attempt) {
  const LevelMetaData& record = *_currentLevelMetaData;
  Level& level = _cellContainer->Add<Level>();
  _currentLevel = level;
  _activeLevel = _currentLevel;  // for code that has no builder (ActiveLevel)
  InitLevel(level, std::move(attempt));
  level.CurrentItemGroups = std::make_unique<ItemGroups>(record);
  level.ParsePotionData(record.PotionColorData, *level.CurrentItemGroups);
  BuildGrid(level);
  LinkColumns(*level.CurrentGrid);
  CompleteBoard(*level.CurrentGrid);
  AddGoals(level);
  UpdateFillLayerGroups(level);
}

// Sets the level's moves, scores and other values.
void LevelBuilder::InitLevel(Level& level, Attempt attempt) {
  const LevelMetaData& record = *_currentLevelMetaData;
  level.Attempt = std::move(attempt);
  level.Attempt.Name = record.Name.value_or("");
  level.CurrentLevelBuilder = this;
  level.CurrentTopPanel = CurrentTopPanel;
  level.LevelMoves = record.MoveCount;
  level.MovesAtStart = MovesOf(record, level.Attempt) + LevelMoveABCount(level.Attempt.LevelNo);
  level.MaximumMovesAllowed = level.MovesAtStart;
  level.Stars = StarScores(record);
  level.HasWonBefore = LevelHelper::Instance()->GetLevelEntity(level.Attempt.LevelNo).Score > 0;
  LogManager::Debug(LogTags::LevelBuilder, "Starting LevelName:{0} LevelNo:{1} MoveCount:{2} CL:{3}",
                    level.Attempt.Name, level.Attempt.LevelNo, level.MaximumMovesAllowed,
                    level.Attempt.IsLeague());
}

// Creates the cells and their pieces. First queues the pieces that the level stores above the board, then
// fills the board column by column from the bottom up.
void LevelBuilder::BuildGrid(Level& level) {
  const int width = _currentLevelMetaData->Width;
  const int height = BoardHeight(*_currentLevelMetaData);
  FillPredefinedQueues(level, height);

  std::vector<Cell*> cells;
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y) cells.push_back(&CreateCell(x, y, level));
  level.CurrentGrid = std::make_unique<TessaryGrid>(level, std::move(cells), width, height);
  TessaryGrid& grid = *level.CurrentGrid;
  for (Cell* cell : grid.WalkOnAll()) {
    cell->OnCellGridChange(grid);
    UpdateItemFromMetaData(*cell, ObjectAt(cell->X, cell->Y), *level.CurrentItemGroups);
  }
  BorderBuilder::Build(grid);
  _cellContainer->SetPosition({float(1 - width) / 2, float(1 - height) / 2, 0});
}

// Queues the pieces that the level stores above the separator row. They are the first to enter the board,
// starting with the lowest row. All later pieces are chosen from the groups.
void LevelBuilder::FillPredefinedQueues(Level& level, int separatorRow) {
  const LevelMetaData& record = *_currentLevelMetaData;
  for (int x = 0; x < record.Width; ++x)
    for (int y = separatorRow + 1; y < record.Height; ++y) {
      ItemDescription description = DescriptionOf(ObjectAt(x, y), *level.CurrentItemGroups);
      if (description.ItemType != ItemType::None && GetItemInfo(description.ItemType).Size == 1)
        level.PreDefinedFills[size_t(x)].push_back(std::move(description));
    }
}

Cell& LevelBuilder::CreateCell(int x, int y, Level& level) {
  engine::Node& node = CellTemplate->Instantiate(&*_cellContainer, {float(x), float(y), 0});
  node.Name = engine::Format("Cell_X{0}_Y{1}", x, y);
  Cell& cell = *node.Get<Cell>();
  cell.X = x;
  cell.Y = y;
  cell.Exists = ObjectAt(x, y).Id != 0;
  cell.Collider->SetEnabled(cell.Exists);
  cell.BubbleSpriteRenderer->SetEnabled(false);
  const CellMetaData& data = CellData(x, y);
  if (data.BubbleCount > 0) cell.AddBubble(false);
  if (data.CellItemId > 0) cell.AddCellItem(TiledEditorId(data.CellItemId), level);
  return cell;
}

// Draws the shadows, stores the positions of the cells, and notifies the pieces that the board is complete.
void LevelBuilder::CompleteBoard(const TessaryGrid& grid) {
  for (Cell* cell : grid.WalkOnExistings()) CanCastShadowComponent::UpdateShadow(*cell);
  ShakeAnimation::ResetPosition(Host());  // the board may still be shaking from the last attempt
  for (Cell* cell : grid.WalkOnAll()) cell->FreezePosition();
  for (Cell* cell : grid.WalkOnExistings())
    if (cell->HasItem()) cell->CurrentItem()->OnBoardBuilt();
}

void LevelBuilder::AddGoals(Level& level) {
  for (const GoalMetaData& data : _currentLevelMetaData->GoalList) {
    const Goal goal(data.Name.value_or(""), data.Count);
    LogManager::Debug(LogTags::LevelBuilder, "Goal Added: Type{0} Count:{1}", Name(goal.Type), goal.Count);
    if (goal.Type != ItemType::None) level.Goals.push_back(goal);
  }
  // Soap creates bubbles, which also have to be popped.
  if (level.GetGoalFromItemType(ItemType::Soap) && !level.GetGoalFromItemType(ItemType::Bubble))
    level.Goals.emplace_back(ItemType::Bubble, 0);
  std::stable_sort(level.Goals.begin(), level.Goals.end(),
                   [](const Goal& a, const Goal& b) { return a.Order < b.Order; });
  if (level.Goals.size() <= MaxGoals) return;
  LogManager::Error(LogTags::LevelBuilder, "Level {0} has too many goals: {1}", level.Attempt.LevelNo,
                    level.Goals.size());
  level.Goals.erase(level.Goals.begin() + MaxGoals, level.Goals.end());
}

// Lets new pieces enter through the topmost cell of each column, and sets the groups from which they are
// chosen.
void LevelBuilder::UpdateFillLayerGroups(Level& level) {
  const std::vector<Cell*> topCells = FindTopCells(*level.CurrentGrid);
  if (topCells.empty() || level.CurrentItemGroups->empty())
    return LogManager::Error(LogTags::LevelBuilder, "Cannot update fill layers!");
  // Pieces that cover several cells can't enter from above.
  for (int type = 0; type < ItemTypeCount; ++type)
    if (GetItemInfo(ItemType(type)).Size > 1) level.StopGenerationForItemType(ItemType(type));

  for (const ItemGroup& group : *level.CurrentItemGroups) {
    if (!group.UseForDrop) continue;
    if (group.IsIntervalGroup()) level.HasIntervalGroups = true;
    for (Cell* cell : topCells) cell->IsFilling = true;
    AddFillGroup(group, topCells);
  }
}

}  // namespace game
