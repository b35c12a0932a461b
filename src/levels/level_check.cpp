// Checks whether a drawn level can be played.
#include <algorithm>

#include "engine/format.h"
#include "levels/item_catalogue.h"
#include "levels/level_drawing.h"
#include "wire/types.h"

namespace game {
namespace {

using engine::Format;

constexpr int Endless = 999;
constexpr size_t MostGoals = 4;
constexpr int MostCollectors = 10;  // markers and walls

// Number that a piece contributes to a goal. Lists only the pieces that contribute to another kind's goal, or
// more than 1 to their own.
constexpr struct {
  ItemType Piece, Goal;
  int Count;
} gifts[] = {{ItemType::MagicHat, ItemType::Carrot, Endless},
             {ItemType::BirdHouse, ItemType::Bird, Endless},
             {ItemType::BalloonGenerator, ItemType::Balloon, Endless},
             {ItemType::Fish, ItemType::Bubble, Endless},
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

int GivenBy(TiledEditorId id, ItemType goal) {
  if (id == TiledEditorId::Soda5 && goal == ItemType::Soda) return 5;
  const ItemType type = AsItemType(id);
  for (const auto& gift : gifts)
    if (gift.Piece == type && gift.Goal == goal) return gift.Count;
  return type == goal;
}

TiledEditorId IdOf(const TiledObjectMetaData& piece) { return TiledEditorId(piece.Id); }

class Checker {
 public:
  explicit Checker(const DrawnLevel& drawing) : _drawing(drawing), _level(drawing.Level) {}
  void CheckWhole();

 private:
  [[noreturn]] void Fail(const std::string& what) const { throw DrawingError(_line, what); }
  void CheckGroups();
  void CheckCells();
  void CheckCell(size_t cell);
  void CheckPiece(size_t cell, const TiledObjectMetaData& piece);
  void CheckDucks();
  void CheckDuck(size_t column, size_t fromRow) const;
  void CheckWalls();
  void CheckCollector(const TiledObjectMetaData& piece) const;
  void CheckGoals();

  const GroupMetaData* GroupOf(const TiledObjectMetaData& piece) const;
  bool IsWanted(ItemType goal) const;
  bool HasWantedDuck(const GroupMetaData& group) const;
  bool IsWantedDuck(const TiledObjectMetaData& piece) const;
  bool StaysForGood(ItemType type) const;
  int MostOf(ItemType goal) const;
  int MostIn(const CellMetaData& cell, ItemType goal) const;
  size_t ConnectedCells(size_t cell, const std::string& wall, std::set<size_t>& seen) const;

  const DrawnLevel& _drawing;
  const LevelMetaData& _level;
  int _line = 0;  // line that is being checked
  std::set<size_t> _parts;
  int _markers = 0;
};

void Checker::CheckWhole() {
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
      if (!KindOf(AsItemType(IdOf(member))).IsPiece() || KindOf(AsItemType(IdOf(member))).Size > 1)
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
  _parts = _drawing.Parts;
  for (size_t i = 0; i < _level.CellList.size(); ++i) CheckCell(i);
  if (_parts.empty()) return;
  _line = _drawing.RowLines[*_parts.begin() / size_t(_level.Width)];
  Fail("a + does not belong to a big piece");
}

void Checker::CheckCell(size_t cell) {
  const CellMetaData& data = _level.CellList[cell];
  const TiledObjectMetaData& piece = *data.TiledObject;
  const size_t row = cell / size_t(_level.Width);
  _line = _drawing.RowLines[row];
  const bool waitsAbove = int(row) < _level.Height - BoardHeight(_level);
  if (waitsAbove && (data.BubbleCount > 0 || data.CellItemId > 0))
    Fail("bubbles and ivy cannot wait above the board");
  if (IdOf(piece) == TiledEditorId::Seperator) return;
  if (AsGroupId(IdOf(piece)) == GroupId::None) return CheckPiece(cell, piece);
  if (!GroupOf(piece)) Fail("a piece belongs to a missing group");
}

void Checker::CheckPiece(size_t cell, const TiledObjectMetaData& piece) {
  const TiledEditorId id = IdOf(piece);
  if (id == TiledEditorId::None || id == TiledEditorId::Empty) return;
  const ItemType type = AsItemType(id);
  if (!KindOf(type).IsPiece()) Fail(Format("{0} is not a piece", Name(id)));
  const bool isCaged = !PropertyOf(piece, "frame").empty();
  if (_level.CellList[cell].BubbleCount > 0 && (isCaged || std::ranges::count(neverInBubbles, type)))
    Fail(Format("{0} cannot be in a bubble", isCaged ? "a cage" : Name(id)));
  if (type == ItemType::Blaster) {
    if (PropertyOf(piece, "capacity").empty()) Fail("a marker needs a direction and a number of cubes");
    ++_markers;
    CheckCollector(piece);
  }

  // A big piece is drawn in its lower left cell.
  const auto direction = engine::ToNumber<int>(PropertyOf(piece, "direction")).value_or(0);
  const CellStep size = SizeOf(type, Direction(direction));
  if (size == CellStep{1, 1}) return;
  if (!piece.Properties.empty() && type != ItemType::Blaster)
    Fail("a big piece cannot be in a cage or a wall");
  const size_t width = size_t(_level.Width);
  for (size_t up = 0; up < size_t(size.Y); ++up)
    for (size_t right = 0; right < size_t(size.X); ++right) {
      if (up == 0 && right == 0) continue;
      const bool isInside = cell / width >= up && cell % width + right < width;
      if (!isInside || !_parts.erase(cell - up * width + right))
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
    if (group ? !HasWantedDuck(*group) : !IsWantedDuck(piece)) continue;
    _line = _drawing.RowLines[i / width];
    CheckDuck(i % width, i / width);
    if (AsItemType(IdOf(piece)) == ItemType::GiantDuck) CheckDuck(i % width + 1, i / width);
  }
  for (size_t i = 0; i < _level.GroupList.size(); ++i) {
    const GroupMetaData& group = _level.GroupList[i];
    if (group.UseForDrop != 1 || !HasWantedDuck(group)) continue;
    _line = _drawing.GroupLines[i];
    for (size_t column = 0; column < width; ++column)
      if (group.DropPosList.empty() || std::ranges::count(group.DropPosList, int(column)))
        CheckDuck(column, 0);
  }
}

void Checker::CheckDuck(size_t column, size_t fromRow) const {
  for (size_t row = fromRow; row < size_t(_level.Height); ++row) {
    const TiledEditorId below = IdOf(*_level.CellList[row * size_t(_level.Width) + column].TiledObject);
    if (AsGroupId(below) == GroupId::None && StaysForGood(AsItemType(below)))
      Fail(Format("no duck can reach the bottom of column {0}: {1} is in the way", column, Name(below)));
  }
}

bool Checker::IsWantedDuck(const TiledObjectMetaData& piece) const {
  const ItemType type = AsItemType(IdOf(piece));
  return std::ranges::count(ducks, type) > 0 && IsWanted(type);
}

bool Checker::HasWantedDuck(const GroupMetaData& group) const {
  return std::ranges::any_of(group.Items,
                             [&](const TiledObjectMetaData& piece) { return IsWantedDuck(piece); });
}

bool Checker::StaysForGood(ItemType type) const {
  using enum ItemType;
  return type == MagicHat || type == Fish || type == BalloonGenerator ||
         (type == BirdHouse && !IsWanted(Bird));
}

// --- Markers and walls ---

// Checks that a marker or a wall can get enough cubes of its colour.
void Checker::CheckCollector(const TiledObjectMetaData& piece) const {
  const auto number = [&](std::string_view key) {
    return engine::ToNumber<int>(PropertyOf(piece, key)).value_or(0);
  };
  const MatchType color{number("matchtype")};
  const int capacity = number("capacity");
  if (MostOf(AsCube(color)) < capacity)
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
      connected = ConnectedCells(i, wall, seen);
    }
    if (cells == 0) Fail(Format("wall {0} is not on the board", wall));
    if (cells != connected) Fail(Format("the cells of wall {0} are not connected", wall));
  }
  if (_markers + int(_drawing.WallLines.size()) > MostCollectors)
    Fail(Format("there can be at most {0} markers and walls", MostCollectors));
}

// Returns the number of cells of the wall that are connected to this cell, including the cell itself.
size_t Checker::ConnectedCells(size_t cell, const std::string& wall, std::set<size_t>& seen) const {
  if (PropertyOf(*_level.CellList[cell].TiledObject, "wall") != wall || !seen.insert(cell).second) return 0;
  const size_t width = size_t(_level.Width), x = cell % width;
  size_t cells = 1;
  if (x > 0) cells += ConnectedCells(cell - 1, wall, seen);
  if (x + 1 < width) cells += ConnectedCells(cell + 1, wall, seen);
  if (cell >= width) cells += ConnectedCells(cell - width, wall, seen);
  if (cell + width < _level.CellList.size()) cells += ConnectedCells(cell + width, wall, seen);
  return cells;
}

// --- Goals ---

void Checker::CheckGoals() {
  _line = _drawing.GoalsLine;
  if (_level.GoalList.size() == MostGoals && IsWanted(ItemType::Soap) && !IsWanted(ItemType::Bubble))
    Fail("soap needs a free goal for its bubbles");
  std::set<ItemType> wanted;
  for (const GoalMetaData& goal : _level.GoalList) {
    const ItemType type = FindGoalType(*goal.Name);
    if (!wanted.insert(type).second) Fail(Format("there are two goals for {0}", Name(type)));
    const int most = MostOf(type);
    if (most < goal.Count)
      Fail(Format("there are only {0} of {1}, but the goal needs {2}", most, Name(type), goal.Count));
  }
}

bool Checker::IsWanted(ItemType goal) const {
  return std::ranges::any_of(_level.GoalList,
                             [&](const GoalMetaData& wanted) { return FindGoalType(*wanted.Name) == goal; });
}

const GroupMetaData* Checker::GroupOf(const TiledObjectMetaData& piece) const {
  const GroupId id = AsGroupId(IdOf(piece));
  for (const GroupMetaData& group : _level.GroupList)
    if (AsGroupId(std::string_view(*group.Name)) == id) return &group;
  return nullptr;
}

// Returns the highest number that a single piece of the group can contribute to the goal.
int MostFrom(const GroupMetaData& group, ItemType goal) {
  int most = 0;
  for (const TiledObjectMetaData& member : group.Items) most = std::max(most, GivenBy(IdOf(member), goal));
  return most;
}

// Returns the highest number that the whole level can contribute to the goal, including pieces that fall in.
int Checker::MostOf(ItemType goal) const {
  for (const GroupMetaData& group : _level.GroupList)
    if (group.UseForDrop == 1 && MostFrom(group, goal) > 0) return Endless;
  int most = 0;
  for (const CellMetaData& cell : _level.CellList) most += MostIn(cell, goal);
  return std::min(most, Endless);
}

int Checker::MostIn(const CellMetaData& cell, ItemType goal) const {
  const TiledObjectMetaData& piece = *cell.TiledObject;
  if (IdOf(piece) == TiledEditorId::Seperator) return 0;
  const GroupMetaData* group = GroupOf(piece);
  int most = group ? MostFrom(*group, goal) : GivenBy(IdOf(piece), goal);
  most += goal == ItemType::Bubble && cell.BubbleCount > 0;
  most += goal == ItemType::Ivy && cell.CellItemId > 0;
  most += goal == ItemType::Cage && !PropertyOf(piece, "frame").empty();
  return most;
}

}  // namespace

void CheckDrawing(const DrawnLevel& drawing) { Checker(drawing).CheckWhole(); }

}  // namespace game
