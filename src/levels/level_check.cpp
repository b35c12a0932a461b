// Checks whether a level that was read from a text file (levels/level_drawing.h) can be played.
#include <algorithm>

#include "engine/format.h"
#include "levels/item_catalogue.h"
#include "levels/level_drawing.h"
#include "levels/level_limits.h"
#include "wire/types.h"

namespace game {
namespace {

using engine::Format;

constexpr int Unlimited = 999;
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

// Pieces for which Item::CanBeInsideBubble returns false.
constexpr ItemType neverInBubbles[] = {ItemType::GiantDuck,   ItemType::MagicHat,
                                       ItemType::CanToss,     ItemType::Cage,
                                       ItemType::GiantPinata, ItemType::Soda,
                                       ItemType::Fish,        ItemType::ColoredSoda,
                                       ItemType::Blaster,     ItemType::BalloonGenerator,
                                       ItemType::Stone,       ItemType::Billboard,
                                       ItemType::BirdHouse};

// Pieces that leave the board at the bottom of their column.
constexpr ItemType ducks[] = {ItemType::Duck, ItemType::GiantDuck, ItemType::Ufo};

TiledEditorId IdOf(const TiledObjectMetaData& piece) { return TiledEditorId(piece.Id); }

// Returns the type of the piece. Returns None for a random piece from a group, and for the line between the
// board and the pieces that wait above it. AsItemType would report both as errors.
ItemType TypeOf(const TiledObjectMetaData& piece) {
  const TiledEditorId id = IdOf(piece);
  const bool hasType = AsGroupId(id) == GroupId::None && id != TiledEditorId::Seperator;
  return hasType ? AsItemType(id) : ItemType::None;
}

bool IsCaged(const TiledObjectMetaData& piece) { return !PropertyOf(piece, "frame").empty(); }

// Returns the number that a single piece can add to the goal's count.
int GetContribution(const TiledObjectMetaData& piece, ItemType goal) {
  if (IdOf(piece) == TiledEditorId::Soda5 && goal == ItemType::Soda) return 5;
  const ItemType type = TypeOf(piece);
  for (const auto& contribution : contributions)
    if (contribution.Piece == type && contribution.Goal == goal) return contribution.Count;
  return type == goal ? 1 : 0;
}

class Checker {
 public:
  explicit Checker(const LevelDrawing& drawing) : _drawing(drawing), _level(drawing.Level) {}
  void CheckLevel();

 private:
  // Reports an error in the line `_errorLine`.
  [[noreturn]] void Fail(const std::string& what) const { throw LevelDrawingError(_errorLine, what); }
  void CheckGroups();
  void CheckGroup(const GroupMetaData& group) const;
  void CheckBoardSize();
  void CheckCells();
  void CheckCell(size_t cell);
  void CheckPiece(size_t cell, const TiledObjectMetaData& piece);
  void CheckMarker(const TiledObjectMetaData& marker);
  void CheckBigPiece(size_t cell, CellOffset size);
  void CheckDucksOnBoard();
  void CheckFallingDucks();
  void CheckDuckPath(size_t column, size_t fromRow) const;
  void CheckWalls();
  void CheckWall(const std::string& name) const;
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
  void RemoveConnectedCells(std::set<size_t>& cells, size_t cell) const;

  const LevelDrawing& _drawing;
  const LevelMetaData& _level;
  int _errorLine = 0;
  std::set<size_t> _unclaimedCells;  // drawn as +, but no big piece that covers them has been found yet
  int _markerCount = 0;
};

void Checker::CheckLevel() {
  _errorLine = _drawing.LastLine;
  if (_level.MoveCount == 0) Fail("the moves are missing");
  if (_level.Stars.empty()) Fail("the stars are missing");
  if (_level.GoalList.empty()) Fail("the goals are missing");
  if (_drawing.RowLines.empty()) Fail("the board is missing");
  CheckGroups();
  CheckBoardSize();
  CheckCells();
  CheckDucksOnBoard();
  CheckFallingDucks();
  CheckWalls();
  CheckGoals();
}

void Checker::CheckGroups() {
  const bool isRefilled = std::ranges::any_of(_level.GroupList, [](const GroupMetaData& group) {
    return group.UseForDrop == 1 && group.DropInterval == 0;
  });
  if (!isRefilled) Fail("no group refills the board");
  std::set<std::string> names;
  for (size_t i = 0; i < _level.GroupList.size(); ++i) {
    const GroupMetaData& group = _level.GroupList[i];
    _errorLine = _drawing.GroupLines[i];
    if (!names.insert(*group.Name).second) Fail(Format("there are two lines for {0}", *group.Name));
    CheckGroup(group);
  }
}

void Checker::CheckGroup(const GroupMetaData& group) const {
  for (const TiledObjectMetaData& member : group.Items) {
    const ItemInfo& info = GetItemInfo(AsItemType(IdOf(member)));
    if (!info.IsPiece() || info.Size > 1) Fail(Format("{0} cannot be in a group", Name(IdOf(member))));
  }
  for (const int column : group.DropPosList)
    if (column >= _level.Width)
      Fail(Format("there is no column {0}, the last column is {1}", column, _level.Width - 1));
}

void Checker::CheckBoardSize() {
  _errorLine = _drawing.RowLines.front();
  try {
    CheckSizes(_level);
  } catch (const wire::Error& error) {
    Fail(error.what());
  }
}

void Checker::CheckCells() {
  _unclaimedCells = _drawing.CoveredCells;
  for (size_t i = 0; i < _level.CellList.size(); ++i) CheckCell(i);
  if (_unclaimedCells.empty()) return;
  _errorLine = _drawing.RowLines[*_unclaimedCells.begin() / size_t(_level.Width)];
  Fail("a + does not belong to a big piece");
}

void Checker::CheckCell(size_t cell) {
  const CellMetaData& data = _level.CellList[cell];
  const TiledObjectMetaData& piece = *data.TiledObject;
  _errorLine = _drawing.RowLines[cell / size_t(_level.Width)];
  const bool hasBubbleOrIvy = data.BubbleCount > 0 || data.CellItemId > 0;
  if (hasBubbleOrIvy && WaitsAboveBoard(cell)) Fail("bubbles and ivy cannot wait above the board");
  const bool isFromGroup = AsGroupId(IdOf(piece)) != GroupId::None;
  if (isFromGroup && !GroupOf(piece)) Fail("a piece belongs to a missing group");
  if (!isFromGroup) CheckPiece(cell, piece);
}

bool Checker::WaitsAboveBoard(size_t cell) const {
  return int(cell) / _level.Width < _level.Height - BoardHeight(_level);
}

void Checker::CheckPiece(size_t cell, const TiledObjectMetaData& piece) {
  using enum TiledEditorId;
  const TiledEditorId id = IdOf(piece);
  if (id == None || id == Empty || id == Seperator) return;
  const ItemType type = TypeOf(piece);
  if (!GetItemInfo(type).IsPiece()) Fail(Format("{0} is not a piece", Name(id)));
  const bool fitsInBubble = !IsCaged(piece) && std::ranges::count(neverInBubbles, type) == 0;
  if (_level.CellList[cell].BubbleCount > 0 && !fitsInBubble)
    Fail(Format("{0} cannot be in a bubble", IsCaged(piece) ? "a cage" : Name(id)));
  if (type == ItemType::Blaster) CheckMarker(piece);

  const CellOffset size = SizeOf(type, Direction(NumberOf(piece, "direction")));
  if (size == CellOffset{1, 1}) return;
  if (WaitsAboveBoard(cell)) Fail("a big piece cannot wait above the board");  // the game would leave it out
  if (!piece.Properties.empty() && type != ItemType::Blaster)
    Fail("a big piece cannot be in a cage or a wall");
  CheckBigPiece(cell, size);
}

void Checker::CheckMarker(const TiledObjectMetaData& marker) {
  if (PropertyOf(marker, "capacity").empty()) Fail("a marker needs a direction and a number of cubes");
  ++_markerCount;
  CheckCollector(marker);
}

// Checks a piece that is larger than one cell. Such a piece is drawn in its lower left cell, `cell`. All its
// other cells have to be drawn as +.
void Checker::CheckBigPiece(size_t cell, CellOffset size) {
  const size_t width = size_t(_level.Width), row = cell / width, column = cell % width;
  for (size_t up = 0; up < size_t(size.Y); ++up)
    for (size_t right = 0; right < size_t(size.X); ++right) {
      if (up == 0 && right == 0) continue;
      const bool isInDrawing = up <= row && column + right < width;
      if (!isInDrawing || _unclaimedCells.erase(cell - up * width + right) == 0)
        Fail("a big piece needs a + for each of its other cells");
    }
}

// --- Ducks ---

void Checker::CheckDucksOnBoard() {
  for (size_t i = 0; i < _level.CellList.size(); ++i) {
    const TiledObjectMetaData& piece = *_level.CellList[i].TiledObject;
    const GroupMetaData* group = GroupOf(piece);
    const bool canBeGoalDuck = group ? HasGoalDuck(*group) : IsGoalDuck(piece);
    if (!canBeGoalDuck) continue;
    const size_t row = i / size_t(_level.Width), column = i % size_t(_level.Width);
    _errorLine = _drawing.RowLines[row];
    CheckDuckPath(column, row);
    if (TypeOf(piece) == ItemType::GiantDuck) CheckDuckPath(column + 1, row);
  }
}

void Checker::CheckFallingDucks() {
  for (size_t i = 0; i < _level.GroupList.size(); ++i) {
    const GroupMetaData& group = _level.GroupList[i];
    if (group.UseForDrop != 1 || !HasGoalDuck(group)) continue;
    _errorLine = _drawing.GroupLines[i];
    for (int column = 0; column < _level.Width; ++column)
      if (group.DropPosList.empty() || std::ranges::count(group.DropPosList, column))
        CheckDuckPath(size_t(column), 0);
  }
}

// Checks that nothing in this column keeps a duck from reaching the bottom of the board.
void Checker::CheckDuckPath(size_t column, size_t fromRow) const {
  for (size_t row = fromRow; row < size_t(_level.Height); ++row) {
    const TiledObjectMetaData& piece = *_level.CellList[row * size_t(_level.Width) + column].TiledObject;
    if (!IsPermanent(TypeOf(piece))) continue;
    Fail(Format("no duck can reach the bottom of column {0}: {1} is in the way", column, Name(IdOf(piece))));
  }
}

bool Checker::IsGoalDuck(const TiledObjectMetaData& piece) const {
  const ItemType type = TypeOf(piece);
  return std::ranges::count(ducks, type) > 0 && HasGoal(type);
}

bool Checker::HasGoalDuck(const GroupMetaData& group) const {
  return std::ranges::any_of(group.Items,
                             [&](const TiledObjectMetaData& piece) { return IsGoalDuck(piece); });
}

// Whether pieces of this type stay on the board until the level ends.
bool Checker::IsPermanent(ItemType type) const {
  using enum ItemType;
  return type == MagicHat || type == Fish || type == BalloonGenerator ||
         (type == BirdHouse && !HasGoal(Bird));
}

// --- Markers and walls ---

// Checks that the level has enough cubes of the colour that a marker or a wall collects.
void Checker::CheckCollector(const TiledObjectMetaData& piece) const {
  const auto color = MatchType(NumberOf(piece, "matchtype"));
  const int capacity = NumberOf(piece, "capacity");
  if (GetMaxLevelContribution(AsCube(color)) < capacity)
    Fail(Format("{0} {1} cubes are needed, but there are not enough", capacity, PictureColor(color)));
}

void Checker::CheckWalls() {
  for (const auto& [name, line] : _drawing.WallLines) {
    _errorLine = line;
    CheckWall(name);
  }
  if (_markerCount + int(_drawing.WallLines.size()) > MaxCollectors)
    Fail(Format("there can be at most {0} markers and walls", MaxCollectors));
}

void Checker::CheckWall(const std::string& name) const {
  std::set<size_t> cells;
  for (size_t i = 0; i < _level.CellList.size(); ++i)
    if (PropertyOf(*_level.CellList[i].TiledObject, "wall") == name) cells.insert(i);
  if (cells.empty()) Fail(Format("wall {0} is not on the board", name));
  const size_t first = *cells.begin();
  CheckCollector(*_level.CellList[first].TiledObject);
  RemoveConnectedCells(cells, first);
  if (!cells.empty()) Fail(Format("the cells of wall {0} are not connected", name));
}

// Removes this cell from the set, and all cells of the set that are connected to it.
void Checker::RemoveConnectedCells(std::set<size_t>& cells, size_t cell) const {
  if (cells.erase(cell) == 0) return;
  const size_t width = size_t(_level.Width), column = cell % width;
  if (column > 0) RemoveConnectedCells(cells, cell - 1);
  if (column + 1 < width) RemoveConnectedCells(cells, cell + 1);
  if (cell >= width) RemoveConnectedCells(cells, cell - width);
  RemoveConnectedCells(cells, cell + width);
}

// --- Goals ---

void Checker::CheckGoals() {
  _errorLine = _drawing.GoalsLine;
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
    maxCount = std::max(maxCount, GetContribution(member, goal));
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
  const GroupMetaData* group = GroupOf(piece);
  int maxCount = group ? GetMaxMemberContribution(*group, goal) : GetContribution(piece, goal);
  if (goal == ItemType::Bubble && cell.BubbleCount > 0) ++maxCount;
  if (goal == ItemType::Ivy && cell.CellItemId > 0) ++maxCount;
  if (goal == ItemType::Cage && IsCaged(piece)) ++maxCount;
  return maxCount;
}

}  // namespace

void CheckLevelDrawing(const LevelDrawing& drawing) { Checker(drawing).CheckLevel(); }

}  // namespace game
