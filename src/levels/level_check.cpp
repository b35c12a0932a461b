// Checks whether a level that was read from a text file (levels/level_drawing.h) can be played.
#include <algorithm>

#include "engine/format.h"
#include "levels/item_catalogue.h"
#include "levels/level_drawing.h"
#include "wire/types.h"

namespace game {
namespace {

using engine::Format;

constexpr int Unlimited = 999;
constexpr size_t MaxGoals = 4;
constexpr int MaxCollectors = 10;  // markers and walls

// Number of times that a piece counts towards a goal. Pieces that count once, towards the goal of their own
// type, aren't listed.
constexpr struct {
  ItemType Piece, Goal;
  int Count;
} contributions[] = {{ItemType::MagicHat, ItemType::Carrot, Unlimited},
                     {ItemType::BirdHouse, ItemType::Bird, Unlimited},
                     {ItemType::BalloonGenerator, ItemType::Balloon, Unlimited},
                     {ItemType::Fish, ItemType::Bubble, Unlimited},
                     {ItemType::CanToss, ItemType::CanToss, 9},
                     {ItemType::Soda, ItemType::Soda, 4},
                     {ItemType::ColoredSoda, ItemType::Soda, 4}};

constexpr ItemType neverInBubbles[] = {ItemType::GiantDuck,   ItemType::MagicHat,
                                       ItemType::CanToss,     ItemType::Cage,
                                       ItemType::GiantPinata, ItemType::Soda,
                                       ItemType::Fish,        ItemType::ColoredSoda,
                                       ItemType::Blaster,     ItemType::BalloonGenerator,
                                       ItemType::Stone,       ItemType::BirdHouse};

// Pieces that leave the board at the bottom of their column.
constexpr ItemType ducks[] = {ItemType::Duck, ItemType::GiantDuck, ItemType::Ufo};

int GetContribution(TiledEditorId id, ItemType goal) {
  if (id == TiledEditorId::Soda5 && goal == ItemType::Soda) return 5;
  const ItemType type = AsItemType(id);
  for (const auto& contribution : contributions)
    if (contribution.Piece == type && contribution.Goal == goal) return contribution.Count;
  return type == goal;
}

TiledEditorId IdOf(const TiledObjectMetaData& piece) { return TiledEditorId(piece.Id); }

class Checker {
 public:
  explicit Checker(const LevelDrawing& drawing) : _drawing(drawing), _level(drawing.Level) {}
  void CheckLevel();

 private:
  [[noreturn]] void Fail(const std::string& what) const { throw LevelDrawingError(_line, what); }
  void CheckGroups();
  void CheckCells();
  void CheckCell(size_t cell);
  void CheckPiece(size_t cell, const TiledObjectMetaData& piece);
  void CheckDucks();
  void CheckDuckPath(size_t column, size_t fromRow) const;
  void CheckWalls();
  void CheckCollector(const TiledObjectMetaData& piece) const;
  void CheckGoals();

  bool WaitsAboveBoard(size_t cell) const;
  const GroupMetaData* GroupOf(const TiledObjectMetaData& piece) const;
  bool HasGoal(ItemType goal) const;
  bool HasGoalDuck(const GroupMetaData& group) const;
  bool IsGoalDuck(const TiledObjectMetaData& piece) const;
  bool IsPermanent(ItemType type) const;
  int GetMaxLevelContribution(ItemType goal) const;
  int GetMaxCellContribution(const CellMetaData& cell, ItemType goal) const;
  size_t CountConnectedCells(size_t cell, const std::string& wall, std::set<size_t>& seen) const;

  const LevelDrawing& _drawing;
  const LevelMetaData& _level;
  int _line = 0;  // line that is being checked
  std::set<size_t> _coveredCells;
  int _markers = 0;
};

void Checker::CheckLevel() {
  _line = _drawing.LastLine;
  if (_level.MoveCount == 0) Fail("the moves are missing");
  if (_level.Stars.empty()) Fail("the stars are missing");
  if (_level.GoalList.empty()) Fail("the goals are missing");
  if (_drawing.RowLines.empty()) Fail("the board is missing");
  CheckGroups();
  CheckCells();
  CheckDucks();
  CheckWalls();
  CheckGoals();
}

void Checker::CheckGroups() {
  const bool isRefilled = std::ranges::any_of(_level.GroupList, [](const GroupMetaData& group) {
    return group.UseForDrop == 1 && group.DropInterval == 0;
  });
  if (!isRefilled) Fail("no group refills the board");
  for (size_t i = 0; i < _level.GroupList.size(); ++i) {
    _line = _drawing.GroupLines[i];
    for (const TiledObjectMetaData& member : _level.GroupList[i].Items)
      if (!GetItemInfo(AsItemType(IdOf(member))).IsPiece() || GetItemInfo(AsItemType(IdOf(member))).Size > 1)
        Fail(Format("{0} cannot be in a group", Name(IdOf(member))));
    for (const int column : _level.GroupList[i].DropPosList)
      if (column >= _level.Width)
        Fail(Format("there is no column {0}, the last column is {1}", column, _level.Width - 1));
  }
}

void Checker::CheckCells() {
  _line = _drawing.RowLines.front();
  try {
    CheckSizes(_level);
  } catch (const wire::Error& error) {
    Fail(error.what());
  }
  _coveredCells = _drawing.CoveredCells;
  for (size_t i = 0; i < _level.CellList.size(); ++i) CheckCell(i);
  if (_coveredCells.empty()) return;
  _line = _drawing.RowLines[*_coveredCells.begin() / size_t(_level.Width)];
  Fail("a + does not belong to a big piece");
}

void Checker::CheckCell(size_t cell) {
  const CellMetaData& data = _level.CellList[cell];
  const TiledObjectMetaData& piece = *data.TiledObject;
  const size_t row = cell / size_t(_level.Width);
  _line = _drawing.RowLines[row];
  if (WaitsAboveBoard(cell) && (data.BubbleCount > 0 || data.CellItemId > 0))
    Fail("bubbles and ivy cannot wait above the board");
  if (IdOf(piece) == TiledEditorId::Seperator) return;
  if (AsGroupId(IdOf(piece)) == GroupId::None) return CheckPiece(cell, piece);
  if (!GroupOf(piece)) Fail("a piece belongs to a missing group");
}

bool Checker::WaitsAboveBoard(size_t cell) const {
  return int(cell) / _level.Width < _level.Height - BoardHeight(_level);
}

void Checker::CheckPiece(size_t cell, const TiledObjectMetaData& piece) {
  const TiledEditorId id = IdOf(piece);
  if (id == TiledEditorId::None || id == TiledEditorId::Empty) return;
  const ItemType type = AsItemType(id);
  if (!GetItemInfo(type).IsPiece()) Fail(Format("{0} is not a piece", Name(id)));
  const bool isCaged = !PropertyOf(piece, "frame").empty();
  if (_level.CellList[cell].BubbleCount > 0 && (isCaged || std::ranges::count(neverInBubbles, type)))
    Fail(Format("{0} cannot be in a bubble", isCaged ? "a cage" : Name(id)));
  if (type == ItemType::Blaster) {
    if (PropertyOf(piece, "capacity").empty()) Fail("a marker needs a direction and a number of cubes");
    ++_markers;
    CheckCollector(piece);
  }

  // A piece larger than one cell is drawn in its lower left cell. Its other cells have to be drawn as +.
  const auto direction = engine::ToNumber<int>(PropertyOf(piece, "direction")).value_or(0);
  const CellOffset size = SizeOf(type, Direction(direction));
  if (size == CellOffset{1, 1}) return;
  if (WaitsAboveBoard(cell)) Fail("a big piece cannot wait above the board");  // the game would leave it out
  if (!piece.Properties.empty() && type != ItemType::Blaster)
    Fail("a big piece cannot be in a cage or a wall");
  const size_t width = size_t(_level.Width);
  for (size_t up = 0; up < size_t(size.Y); ++up)
    for (size_t right = 0; right < size_t(size.X); ++right) {
      if (up == 0 && right == 0) continue;
      const bool isInside = cell / width >= up && cell % width + right < width;
      if (!isInside || !_coveredCells.erase(cell - up * width + right))
        Fail("a big piece needs a + for each of its other cells");
    }
}

// --- Ducks ---

void Checker::CheckDucks() {
  const auto width = size_t(_level.Width);
  for (size_t i = 0; i < _level.CellList.size(); ++i) {
    const TiledObjectMetaData& piece = *_level.CellList[i].TiledObject;
    if (IdOf(piece) == TiledEditorId::Seperator) continue;
    const GroupMetaData* group = GroupOf(piece);
    if (group ? !HasGoalDuck(*group) : !IsGoalDuck(piece)) continue;
    _line = _drawing.RowLines[i / width];
    CheckDuckPath(i % width, i / width);
    if (!group && AsItemType(IdOf(piece)) == ItemType::GiantDuck) CheckDuckPath(i % width + 1, i / width);
  }
  for (size_t i = 0; i < _level.GroupList.size(); ++i) {
    const GroupMetaData& group = _level.GroupList[i];
    if (group.UseForDrop != 1 || !HasGoalDuck(group)) continue;
    _line = _drawing.GroupLines[i];
    for (size_t column = 0; column < width; ++column)
      if (group.DropPosList.empty() || std::ranges::count(group.DropPosList, int(column)))
        CheckDuckPath(column, 0);
  }
}

void Checker::CheckDuckPath(size_t column, size_t fromRow) const {
  for (size_t row = fromRow; row < size_t(_level.Height); ++row) {
    const TiledEditorId below = IdOf(*_level.CellList[row * size_t(_level.Width) + column].TiledObject);
    if (below == TiledEditorId::Seperator) continue;
    if (AsGroupId(below) == GroupId::None && IsPermanent(AsItemType(below)))
      Fail(Format("no duck can reach the bottom of column {0}: {1} is in the way", column, Name(below)));
  }
}

bool Checker::IsGoalDuck(const TiledObjectMetaData& piece) const {
  const ItemType type = AsItemType(IdOf(piece));
  return std::ranges::count(ducks, type) > 0 && HasGoal(type);
}

bool Checker::HasGoalDuck(const GroupMetaData& group) const {
  return std::ranges::any_of(group.Items,
                             [&](const TiledObjectMetaData& piece) { return IsGoalDuck(piece); });
}

bool Checker::IsPermanent(ItemType type) const {
  using enum ItemType;
  return type == MagicHat || type == Fish || type == BalloonGenerator ||
         (type == BirdHouse && !HasGoal(Bird));
}

// --- Markers and walls ---

// Checks that the level has enough cubes of the colour that a marker or a wall collects.
void Checker::CheckCollector(const TiledObjectMetaData& piece) const {
  const auto number = [&](std::string_view key) {
    return engine::ToNumber<int>(PropertyOf(piece, key)).value_or(0);
  };
  const MatchType color{number("matchtype")};
  const int capacity = number("capacity");
  if (GetMaxLevelContribution(AsCube(color)) < capacity)
    Fail(Format("{0} {1} cubes are needed, but there are not enough", capacity, PictureColor(color)));
}

void Checker::CheckWalls() {
  for (const auto& [wall, line] : _drawing.WallLines) {
    _line = line;
    size_t cells = 0, connected = 0;
    std::set<size_t> seen;
    for (size_t i = 0; i < _level.CellList.size(); ++i) {
      if (PropertyOf(*_level.CellList[i].TiledObject, "wall") != wall) continue;
      if (++cells > 1) continue;
      CheckCollector(*_level.CellList[i].TiledObject);
      connected = CountConnectedCells(i, wall, seen);
    }
    if (cells == 0) Fail(Format("wall {0} is not on the board", wall));
    if (cells != connected) Fail(Format("the cells of wall {0} are not connected", wall));
  }
  if (_markers + int(_drawing.WallLines.size()) > MaxCollectors)
    Fail(Format("there can be at most {0} markers and walls", MaxCollectors));
}

// Returns the number of cells of the wall that are connected to this cell, including the cell itself.
size_t Checker::CountConnectedCells(size_t cell, const std::string& wall, std::set<size_t>& seen) const {
  if (PropertyOf(*_level.CellList[cell].TiledObject, "wall") != wall || !seen.insert(cell).second) return 0;
  const size_t width = size_t(_level.Width), x = cell % width;
  size_t cells = 1;
  if (x > 0) cells += CountConnectedCells(cell - 1, wall, seen);
  if (x + 1 < width) cells += CountConnectedCells(cell + 1, wall, seen);
  if (cell >= width) cells += CountConnectedCells(cell - width, wall, seen);
  if (cell + width < _level.CellList.size()) cells += CountConnectedCells(cell + width, wall, seen);
  return cells;
}

// --- Goals ---

void Checker::CheckGoals() {
  _line = _drawing.GoalsLine;
  if (_level.GoalList.size() == MaxGoals && HasGoal(ItemType::Soap) && !HasGoal(ItemType::Bubble))
    Fail("soap needs a free goal for its bubbles");
  std::set<ItemType> goals;
  for (const GoalMetaData& goal : _level.GoalList) {
    const ItemType type = FindGoalType(*goal.Name);
    if (!goals.insert(type).second) Fail(Format("there are two goals for {0}", Name(type)));
    const int maxCount = GetMaxLevelContribution(type);
    if (maxCount < goal.Count)
      Fail(Format("there are only {0} of {1}, but the goal needs {2}", maxCount, Name(type), goal.Count));
  }
}

bool Checker::HasGoal(ItemType goal) const {
  return std::ranges::any_of(_level.GoalList,
                             [&](const GoalMetaData& wanted) { return FindGoalType(*wanted.Name) == goal; });
}

const GroupMetaData* Checker::GroupOf(const TiledObjectMetaData& piece) const {
  const GroupId id = AsGroupId(IdOf(piece));
  for (const GroupMetaData& group : _level.GroupList)
    if (AsGroupId(std::string_view(*group.Name)) == id) return &group;
  return nullptr;
}

// Returns the highest number that a single piece of the group can add to the goal's count.
int GetMaxMemberContribution(const GroupMetaData& group, ItemType goal) {
  int maxCount = 0;
  for (const TiledObjectMetaData& member : group.Items)
    maxCount = std::max(maxCount, GetContribution(IdOf(member), goal));
  return maxCount;
}

// Returns the highest count that the level allows for the goal, including pieces that fall in.
int Checker::GetMaxLevelContribution(ItemType goal) const {
  for (const GroupMetaData& group : _level.GroupList)
    if (group.UseForDrop == 1 && GetMaxMemberContribution(group, goal) > 0) return Unlimited;
  int maxCount = 0;
  for (const CellMetaData& cell : _level.CellList) maxCount += GetMaxCellContribution(cell, goal);
  return std::min(maxCount, Unlimited);
}

int Checker::GetMaxCellContribution(const CellMetaData& cell, ItemType goal) const {
  const TiledObjectMetaData& piece = *cell.TiledObject;
  if (IdOf(piece) == TiledEditorId::Seperator) return 0;
  const GroupMetaData* group = GroupOf(piece);
  int maxCount = group ? GetMaxMemberContribution(*group, goal) : GetContribution(IdOf(piece), goal);
  maxCount += goal == ItemType::Bubble && cell.BubbleCount > 0;
  maxCount += goal == ItemType::Ivy && cell.CellItemId > 0;
  maxCount += goal == ItemType::Cage && !PropertyOf(piece, "frame").empty();
  return maxCount;
}

}  // namespace

void CheckLevelDrawing(const LevelDrawing& drawing) { Checker(drawing).CheckLevel(); }

}  // namespace game
