#include "level_drawing.h"

#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "engine/format.h"
#include "items/item_catalogue.h"
#include "wire/types.h"

namespace game {
namespace {

using engine::Format;
using enum TiledEditorId;
using Words = std::vector<std::string_view>;

constexpr int MostGoals = 4, LastGroup = 11, LastColumn = 8;
constexpr int HighestCount = 999, HighestScore = 10'000'000;
constexpr int UsualWeight = 100;  // of a group that says nothing else

const std::map<std::string_view, TiledEditorId> codes = {
    {".", None},
    {"-", Empty},
    {"+", Empty},  // part of the big piece to the left or below
    {"y", SolidColor1},
    {"r", SolidColor2},
    {"b", SolidColor3},
    {"g", SolidColor4},
    {"p", SolidColor5},
    {"o", SolidColor6},
    {"RH", RocketHorizantal},
    {"RV", RocketVertical},
    {"BO", Bomb},
    {"Dy", DiscoBallColor1},
    {"Dr", DiscoBallColor2},
    {"Db", DiscoBallColor3},
    {"Dg", DiscoBallColor4},
    {"Dp", DiscoBallColor5},
    {"Do", DiscoBallColor6},
    {"ba", Balloon},
    {"d1", Duck1},
    {"d2", Duck2},
    {"d3", Duck3},
    {"d4", Duck4},
    {"d5", Duck5},
    {"GD", GiantDuck},
    {"c1", Crate},
    {"c2", CrateLayer1},
    {"c3", CrateLayer2},
};

Words Split(std::string_view text, std::string_view separators) {
  Words words;
  for (size_t start = 0; (start = text.find_first_not_of(separators, start)) != text.npos;) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    words.push_back(text.substr(start, end - start));
    start = end;
  }
  return words;
}

Words Split(std::string_view text) { return Split(text, " \t\r"); }

// Reads line by line, then looks at the whole.
class Drawing {
 public:
  LevelMetaData Read(std::string_view text);

 private:
  [[noreturn]] void Fail(const std::string& what) const { throw DrawingError(_line, what); }
  int Number(std::string_view word, int least, int most) const;
  int OnlyNumber(const Words& words, int least, int most) const;
  TiledEditorId Piece(std::string_view code) const;

  void ReadLine(std::string_view line);
  void ReadMoves(std::string_view text);
  void ReadStars(std::string_view text);
  void ReadGoals(std::string_view text);
  void ReadGroup(std::string_view text);
  void ReadGroupRule(const Words& words, GroupMetaData& group) const;
  void ReadRow(const Words& row);

  void CheckWhole();
  void CheckPieces();
  void CheckBigPiece(size_t cell, int size);
  void CheckGoals();
  const GroupMetaData* GroupOf(const CellMetaData& cell) const;
  int MostPiecesOf(ItemType type) const;

  LevelMetaData _level;
  int _line = 0;  // what is read or checked just now
  bool _isInBoard = false;
  int _goalsLine = 0;
  std::vector<int> _rowLines;
  std::set<size_t> _parts;  // the cells that are drawn as part of a big piece
};

LevelMetaData Drawing::Read(std::string_view text) {
  while (!text.empty()) {
    ++_line;
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    ReadLine(line.substr(0, line.find('#')));
  }
  CheckWhole();
  return std::move(_level);
}

int Drawing::Number(std::string_view word, int least, int most) const {
  const std::optional<int> number = engine::ToNumber<int>(word);
  if (!number || *number < least || *number > most)
    Fail(Format("{0} is no number from {1} to {2}", word, least, most));
  return *number;
}

int Drawing::OnlyNumber(const Words& words, int least, int most) const {
  if (words.size() != 1) Fail("here stands one number");
  return Number(words[0], least, most);
}

TiledEditorId Drawing::Piece(std::string_view code) const {
  const std::optional<TiledEditorId> piece = PieceOfCode(code);
  if (!piece) Fail(Format("no piece has the code {0}", code));
  return *piece;
}

// --- Reading ---

void Drawing::ReadLine(std::string_view line) {
  static const std::map<std::string_view, void (Drawing::*)(std::string_view)> readers = {
      {"moves", &Drawing::ReadMoves},
      {"stars", &Drawing::ReadStars},
      {"goals", &Drawing::ReadGoals},
      {"group", &Drawing::ReadGroup}};

  const Words words = Split(line);
  if (words.empty()) return;
  const auto reader = readers.find(words[0]);
  if (reader == readers.end() && _isInBoard) return ReadRow(words);
  _isInBoard = words[0] == "board";
  if (_isInBoard) return;
  if (reader == readers.end()) Fail(Format("{0} means nothing here", words[0]));
  (this->*reader->second)(line.substr(size_t(words[0].end() - line.begin())));
}

void Drawing::ReadMoves(std::string_view text) {
  _level.MoveCount = OnlyNumber(Split(text), 1, HighestCount);
}

void Drawing::ReadStars(std::string_view text) {
  const Words words = Split(text);
  if (words.size() != 3) Fail("three scores make the stars");
  int least = 1;
  for (std::string_view word : words) {
    _level.Stars.push_back(Number(word, least, HighestScore));
    least = _level.Stars.back() + 1;
  }
}

// "12 duck, 20 red"
void Drawing::ReadGoals(std::string_view text) {
  _goalsLine = _line;
  for (std::string_view goal : Split(text, ",")) {
    const Words words = Split(goal);
    if (words.size() != 2) Fail("a goal is a number and what is counted");
    std::string name = Format("{0}cubegoal", words[1]);
    if (FindGoalType(name) == ItemType::None) name = Format("{0}goal", words[1]);
    if (FindGoalType(name) == ItemType::None) Fail(Format("{0} can't be a goal", words[1]));
    _level.GoalList.push_back({.Name = name, .Count = Number(words[0], 1, HighestCount)});
  }
  if (_level.GoalList.size() > MostGoals) Fail(Format("there is room for {0} goals", MostGoals));
}

// "2 d1 d2, columns 1 7, every 10"
void Drawing::ReadGroup(std::string_view text) {
  const Words parts = Split(text, ",");
  const Words pieces = Split(parts.empty() ? text : parts[0]);
  if (pieces.size() < 2) Fail("a group has a number and its pieces");
  GroupMetaData group{
      .Name = Format("group{0}", Number(pieces[0], 1, LastGroup)), .Ratio = UsualWeight, .UseForDrop = 1};
  for (size_t i = 1; i < pieces.size(); ++i)
    group.Items.push_back({.Id = Index(Piece(pieces[i])), .Ratio = 1});
  for (size_t i = 1; i < parts.size(); ++i) ReadGroupRule(Split(parts[i]), group);
  _level.GroupList.push_back(std::move(group));
}

void Drawing::ReadGroupRule(const Words& words, GroupMetaData& group) const {
  const std::string_view rule = words.empty() ? "" : words[0];
  const Words numbers(words.begin() + !words.empty(), words.end());
  if (rule == "columns") {
    for (std::string_view column : numbers) group.DropPosList.push_back(Number(column, 0, LastColumn));
  } else if (rule == "every") {
    group.DropInterval = OnlyNumber(numbers, 1, HighestCount);
  } else if (rule == "weight") {
    group.Ratio = OnlyNumber(numbers, 1, 100);
  } else {
    Fail(Format("a group can't have the rule \"{0}\"", rule));
  }
}

// A row of the board, of the pieces that wait above it, or the shelf between the two.
void Drawing::ReadRow(const Words& row) {
  const bool isShelf = row.size() == 1 && row[0].starts_with("---");
  if (_rowLines.empty()) _level.Width = int(row.size());
  if (!isShelf && int(row.size()) != _level.Width)
    Fail(Format("{0} cells in place of {1}", row.size(), _level.Width));
  _rowLines.push_back(_line);
  ++_level.Height;
  for (int x = 0; x < _level.Width; ++x) {
    std::string_view code = isShelf ? "-" : row[size_t(x)];
    CellMetaData cell;
    if (code.size() > 1 && code.ends_with('*')) {
      cell.BubbleCount = 1;
      code.remove_suffix(1);
    }
    if (code == "+") _parts.insert(_level.CellList.size());
    cell.TiledObject = TiledObjectMetaData{.Id = Index(isShelf && x == 0 ? Seperator : Piece(code))};
    _level.CellList.push_back(std::move(cell));
  }
}

// --- Checking ---

void Drawing::CheckWhole() {
  if (_level.MoveCount == 0) Fail("the moves are missing");
  if (_level.Stars.empty()) Fail("the stars are missing");
  if (_level.GoalList.empty()) Fail("the goals are missing");
  if (_rowLines.empty()) Fail("the board is missing");
  const bool isRefilled = std::any_of(_level.GroupList.begin(), _level.GroupList.end(),
                                      [](const GroupMetaData& group) { return group.DropInterval == 0; });
  if (!isRefilled) Fail("no group falls in from above");
  CheckPieces();
  CheckGoals();
}

void Drawing::CheckPieces() {
  _line = _rowLines.front();
  try {
    CheckSizes(_level);
  } catch (const wire::Error& error) {
    Fail(error.what());
  }
  for (size_t i = 0; i < _level.CellList.size(); ++i) {
    _line = _rowLines[i / size_t(_level.Width)];
    const auto id = TiledEditorId(_level.CellList[i].TiledObject->Id);
    const bool isGroup = AsGroupId(id) != GroupId::None;
    if (isGroup && !GroupOf(_level.CellList[i])) Fail("a piece belongs to a group that isn't there");
    const int size = isGroup || id == Seperator ? 1 : KindOf(AsItemType(id)).Size;
    if (size > 1) CheckBigPiece(i, size);
  }
  if (_parts.empty()) return;
  _line = _rowLines[*_parts.begin() / size_t(_level.Width)];
  Fail("a + belongs to no big piece");
}

// A big piece stands in its lower left cell.
void Drawing::CheckBigPiece(size_t cell, int size) {
  const size_t width = size_t(_level.Width);
  for (int up = 0; up < size; ++up)
    for (int right = 0; right < size; ++right) {
      if (up == 0 && right == 0) continue;
      const bool isInside = cell / width >= size_t(up) && cell % width + size_t(right) < width;
      if (!isInside || !_parts.erase(cell - size_t(up) * width + size_t(right)))
        Fail("a big piece needs a + to its right and above");
    }
}

void Drawing::CheckGoals() {
  _line = _goalsLine;
  for (const GoalMetaData& goal : _level.GoalList) {
    const ItemType type = FindGoalType(*goal.Name);
    const int most = MostPiecesOf(type);
    if (most < goal.Count)
      Fail(Format("there are only {0} of {1}, which the goal wants {2} times", most, Name(type), goal.Count));
  }
}

const GroupMetaData* Drawing::GroupOf(const CellMetaData& cell) const {
  const GroupId id = AsGroupId(TiledEditorId(cell.TiledObject->Id));
  for (const GroupMetaData& group : _level.GroupList)
    if (AsGroupId(std::string_view(*group.Name)) == id) return &group;
  return nullptr;
}

// How many can be there in the whole level, those included that may fall in.
int Drawing::MostPiecesOf(ItemType type) const {
  const auto isOfType = [&](const TiledObjectMetaData& piece) {
    const auto id = TiledEditorId(piece.Id);
    return id != Seperator && AsGroupId(id) == GroupId::None && AsItemType(id) == type;
  };
  for (const GroupMetaData& group : _level.GroupList)
    if (std::any_of(group.Items.begin(), group.Items.end(), isOfType)) return HighestCount;
  return int(std::count_if(_level.CellList.begin(), _level.CellList.end(), [&](const CellMetaData& cell) {
    return type == ItemType::Bubble ? cell.BubbleCount > 0 : isOfType(*cell.TiledObject);
  }));
}

}  // namespace

LevelMetaData ReadLevelDrawing(std::string_view text) { return Drawing().Read(text); }

std::optional<TiledEditorId> PieceOfCode(std::string_view code) {
  if (const auto known = codes.find(code); known != codes.end()) return known->second;
  if (const auto group = engine::ToNumber<int>(code); group && *group >= 1 && *group <= LastGroup)
    return TiledEditorId(Index(Group1) + *group - 1);
  const auto names = EnumNames(TiledEditorId());
  const auto name = std::find(names.begin(), names.end(), code);
  if (code.empty() || name == names.end()) return std::nullopt;
  return TiledEditorId(name - names.begin());
}

}  // namespace game
