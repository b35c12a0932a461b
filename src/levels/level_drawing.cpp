#include "levels/level_drawing.h"

#include <algorithm>
#include <iterator>

#include "engine/format.h"
#include "levels/direction.h"
#include "levels/item_catalogue.h"
#include "levels/level_codes.h"
#include "levels/level_limits.h"
#include "levels/wall_signs.h"

namespace game {
namespace {

using engine::Format;
using Words = std::vector<std::string_view>;

constexpr int LastGroup = 11;
constexpr int MaxCount = 999, MaxScore = 10'000'000;
constexpr int MaxCapacity = 99;     // of blasters and walls
constexpr int DefaultWeight = 100;  // of a group

Words Split(std::string_view text, std::string_view separators) {
  Words words;
  size_t start = text.find_first_not_of(separators);
  while (start != text.npos) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    words.push_back(text.substr(start, end - start));
    start = text.find_first_not_of(separators, end);
  }
  return words;
}

Words Split(std::string_view text) { return Split(text, " \t\r"); }

// Cuts off and returns the first part of a cell's code: the piece, or one of the marks after the piece ("*",
// "~", "/a").
std::string_view TakePart(std::string_view& code) {
  const std::string_view part = code.substr(0, code.find_first_of("*~/", 1));
  code.remove_prefix(part.size());
  return part;
}

void AddProperty(TiledObjectMetaData& piece, std::string_view key, std::string value) {
  piece.Properties.push_back({.key = std::string(key), .value = std::move(value)});
}

// Properties of a blaster or a wall. Both collect cubes of one colour.
struct Collector {
  int Capacity;  // number of cubes to collect
  MatchType Color;
  int Order;  // walls of the same colour are filled in this order; so are blasters
};

void AddCollector(TiledObjectMetaData& piece, const Collector& collector) {
  AddProperty(piece, "capacity", engine::ToText(collector.Capacity));
  AddProperty(piece, "matchtype", engine::ToText(Index(collector.Color)));
  AddProperty(piece, "order", engine::ToText(collector.Order));
}

// A direction in which a blaster can point, and its character in drawings. Drawings call blasters "markers".
struct Arrow {
  char Code;
  Direction Facing;
};
// Must have the same order as the blasters of one colour in the item catalogue.
constexpr Arrow arrows[] = {
    {'^', Direction::Up}, {'v', Direction::Down}, {'<', Direction::Left}, {'>', Direction::Right}};
constexpr int ArrowCount = int(std::size(arrows));

// Whether the code is that of a marker, such as "My^12", and not the name of a piece, such as "MoleItem".
bool IsMarkerCode(std::string_view code) {
  return code.size() > 3 && code[0] == 'M' && ParseColorCode(code.substr(1, 1)) != MatchType::None &&
         std::ranges::count(arrows, code[2], &Arrow::Code) > 0;
}

class Reader {
 public:
  explicit Reader(LevelDrawing& result) : _drawing(result) {}
  void Read(std::string_view text);

 private:
  [[noreturn]] void Fail(const std::string& what) const { throw LevelDrawingError(_line, what); }
  int ParseNumber(std::string_view word, int minimum, int maximum) const;
  int ParseSingleNumber(const Words& words, int minimum, int maximum) const;
  MatchType ParseColor(std::string_view letter) const;
  TiledEditorId ParsePiece(std::string_view code) const;

  void ReadLine(std::string_view line);
  void ReadMoves(std::string_view text);
  void ReadStars(std::string_view text);
  void ReadGoals(std::string_view text);
  void ReadPotions(std::string_view text);
  void ReadWall(std::string_view text);
  void ReadGroup(std::string_view text);
  void ReadGroupRule(const Words& words, GroupMetaData& group) const;
  std::string ReadBarrelWeights(const Words& numbers) const;
  void ReadRow(const Words& row);
  void AddSeparator();
  CellMetaData ReadCell(std::string_view code);
  TiledObjectMetaData ReadPiece(std::string_view code);
  TiledObjectMetaData ReadMarker(std::string_view code);

  LevelDrawing& _drawing;
  LevelMetaData& _level = _drawing.Level;
  int _line = 0;
  bool _isInBoard = false;
  std::map<std::string, Collector, std::less<>> _walls;
  int _markerCount = 0;
};

void Reader::Read(std::string_view text) {
  while (!text.empty()) {
    ++_line;
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    ReadLine(line.substr(0, line.find('#')));
  }
  _drawing.LastLine = _line;
  PlaceWallSigns(_level);
}

int Reader::ParseNumber(std::string_view word, int minimum, int maximum) const {
  const std::optional<int> number = engine::ToNumber<int>(word);
  if (!number || *number < minimum || *number > maximum)
    Fail(Format("{0} is not a number from {1} to {2}", word, minimum, maximum));
  return *number;
}

int Reader::ParseSingleNumber(const Words& words, int minimum, int maximum) const {
  if (words.size() != 1) Fail("expected one number");
  return ParseNumber(words[0], minimum, maximum);
}

MatchType Reader::ParseColor(std::string_view letter) const {
  const MatchType color = ParseColorCode(letter);
  if (color == MatchType::None) Fail(Format("{0} is not a colour", letter));
  return color;
}

TiledEditorId Reader::ParsePiece(std::string_view code) const {
  const std::optional<TiledEditorId> piece = ParsePieceCode(code);
  if (!piece) Fail(Format("no piece has the code {0}", code));
  return *piece;
}

// --- Lines before the board ---

void Reader::ReadLine(std::string_view line) {
  static const std::map<std::string_view, void (Reader::*)(std::string_view)> readers = {
      {"moves", &Reader::ReadMoves}, {"stars", &Reader::ReadStars}, {"goals", &Reader::ReadGoals},
      {"group", &Reader::ReadGroup}, {"wall", &Reader::ReadWall},   {"potions", &Reader::ReadPotions}};

  const Words words = Split(line);
  if (words.empty()) return;
  if (const auto reader = readers.find(words[0]); reader != readers.end()) {
    _isInBoard = false;
    const auto read = reader->second;
    (this->*read)(line.substr(size_t(words[0].end() - line.begin())));
  } else if (_isInBoard) {
    ReadRow(words);
  } else if (words[0] == "board") {
    _isInBoard = true;
  } else {
    Fail(Format("unexpected word {0}", words[0]));
  }
}

void Reader::ReadMoves(std::string_view text) {
  _level.MoveCount = ParseSingleNumber(Split(text), 1, MaxCount);
}

void Reader::ReadStars(std::string_view text) {
  const Words words = Split(text);
  if (words.size() != 3) Fail("the stars need three scores");
  int minimum = 1;
  for (std::string_view word : words) {
    _level.Stars.push_back(ParseNumber(word, minimum, MaxScore));
    minimum = _level.Stars.back() + 1;
  }
}

// Reads goals, such as "12 duck, 20 red".
void Reader::ReadGoals(std::string_view text) {
  _drawing.GoalsLine = _line;
  for (std::string_view goal : Split(text, ",")) {
    const Words words = Split(goal);
    if (words.size() != 2) Fail("a goal needs a number and a kind of piece");
    std::string name = Format("{0}cubegoal", words[1]);
    if (FindGoalType(name) == ItemType::None) name = Format("{0}goal", words[1]);
    if (FindGoalType(name) == ItemType::None) Fail(Format("{0} cannot be a goal", words[1]));
    _level.GoalList.push_back({.Name = name, .Count = ParseNumber(words[0], 1, MaxCount)});
  }
  if (_level.GoalList.size() > MaxGoals) Fail(Format("there can be at most {0} goals", MaxGoals));
}

// Reads the colours of potions, such as "y r b".
void Reader::ReadPotions(std::string_view text) {
  for (std::string_view letter : Split(text)) _level.PotionColorData.push_back(Index(ParseColor(letter)));
}

// Reads a wall, such as "a 25 r": name, number of cubes and colour.
void Reader::ReadWall(std::string_view text) {
  const Words words = Split(text);
  if (words.size() != 3) Fail("a wall needs a name, a number of cubes and a colour");
  const Collector wall{ParseNumber(words[1], 1, MaxCapacity), ParseColor(words[2]), int(_walls.size())};
  if (!_walls.emplace(words[0], wall).second) Fail(Format("there are two walls called {0}", words[0]));
  _drawing.WallLines.emplace(words[0], _line);
}

// Reads a group, such as "2 d1 d2, columns 1 7, every 10": the group's number (2), its pieces (d1 and d2),
// then its rules.
void Reader::ReadGroup(std::string_view text) {
  const Words parts = Split(text, ",");
  const Words pieces = Split(parts.empty() ? text : parts[0]);
  if (pieces.size() < 2) Fail("a group needs a number and pieces");
  GroupMetaData group{.Name = Format("group{0}", ParseNumber(pieces[0], 1, LastGroup)),
                      .Ratio = DefaultWeight,
                      .UseForDrop = 1};
  for (size_t i = 1; i < pieces.size(); ++i)
    group.Items.push_back({.Id = Index(ParsePiece(pieces[i])), .Ratio = 1});
  for (size_t i = 1; i < parts.size(); ++i) ReadGroupRule(Split(parts[i]), group);
  _level.GroupList.push_back(std::move(group));
  _drawing.GroupLines.push_back(_line);
}

// Reads a group's rule, such as "columns 1 7".
void Reader::ReadGroupRule(const Words& words, GroupMetaData& group) const {
  if (words.empty()) Fail("invalid group rule \"\"");
  const std::string_view rule = words[0];
  const Words numbers(words.begin() + 1, words.end());
  if (rule == "columns" && !numbers.empty()) {
    for (std::string_view column : numbers)
      group.DropPosList.push_back(ParseNumber(column, 0, MaxBoardSize - 1));
  } else if (rule == "every") {
    group.DropInterval = ParseSingleNumber(numbers, 1, MaxCount);
  } else if (rule == "weight") {
    group.Ratio = ParseSingleNumber(numbers, 1, 100);
  } else if (rule == "turn") {
    group.GeneratePerTurn = ParseSingleNumber(numbers, 1, MaxCount);
  } else if (rule == "start" && numbers.empty()) {
    group.UseForDrop = 0;
  } else if (rule == "barrel") {
    group.BarrelWeights = ReadBarrelWeights(numbers);
  } else {
    Fail(Format("invalid group rule \"{0}\"", rule));
  }
}

std::string Reader::ReadBarrelWeights(const Words& numbers) const {
  if (numbers.size() != 3) Fail("a barrel needs three weights, for rocket, bomb and disco ball");
  const int rocket = ParseNumber(numbers[0], 0, 100);
  const int bomb = ParseNumber(numbers[1], 0, 100);
  const int discoBall = ParseNumber(numbers[2], 0, 100);
  if (rocket + bomb + discoBall == 0) Fail("one of the barrel weights must be positive");
  return Format("r:{0},b:{1},d:{2}", rocket, bomb, discoBall);
}

// --- The board ---

// Reads a row of the board, a row of the pieces that wait above it, or the dashes between the two.
void Reader::ReadRow(const Words& row) {
  const bool isSeparator = row.size() == 1 && row[0].starts_with("---");
  if (_drawing.RowLines.empty()) _level.Width = int(row.size());
  if (!isSeparator && int(row.size()) != _level.Width)
    Fail(Format("{0} cells instead of {1}", row.size(), _level.Width));
  _drawing.RowLines.push_back(_line);
  ++_level.Height;
  if (isSeparator) return AddSeparator();
  for (std::string_view code : row) {
    if (code == "+") _drawing.CoveredCells.insert(_level.CellList.size());
    _level.CellList.push_back(ReadCell(code));
  }
}

// Adds the row between the board and the pieces that wait above it. Only its first cell marks it as such.
void Reader::AddSeparator() {
  for (int x = 0; x < _level.Width; ++x) {
    const TiledEditorId id = x == 0 ? TiledEditorId::Seperator : TiledEditorId::Empty;
    _level.CellList.push_back({.TiledObject = TiledObjectMetaData{.Id = Index(id)}});
  }
}

// Reads a cell, such as "1", "d1*" or "[y]~/a": a piece, then marks for a bubble (*), ivy (~) or a wall (/).
CellMetaData Reader::ReadCell(std::string_view code) {
  CellMetaData cell{.TiledObject = ReadPiece(TakePart(code))};
  while (!code.empty()) {
    const std::string_view mark = TakePart(code);
    if (cell.TiledObject->Id == 0) Fail(Format("{0} needs a cell", mark));
    if (mark == "*") {
      cell.BubbleCount = 1;
    } else if (mark == "~") {
      cell.CellItemId = Index(TiledEditorId::IvyItem);
    } else {
      const auto wall = mark[0] == '/' ? _walls.find(mark.substr(1)) : _walls.end();
      if (wall == _walls.end()) Fail(Format("unexpected {0} after a piece", mark));
      AddProperty(*cell.TiledObject, "wall", wall->first);
      AddCollector(*cell.TiledObject, wall->second);
    }
  }
  return cell;
}

// Reads a piece ("y"), a marker ("My^12"), a piece in a cage ("[y]") or an empty cage ("[-]").
TiledObjectMetaData Reader::ReadPiece(std::string_view code) {
  if (IsMarkerCode(code)) return ReadMarker(code);
  const bool isCage = code.starts_with('[') && code.ends_with(']');
  if (!isCage) return {.Id = Index(ParsePiece(code))};

  const TiledEditorId inside = ParsePiece(code.substr(1, code.size() - 2));
  if (inside == TiledEditorId::None) Fail("a cage needs a cell");
  if (inside == TiledEditorId::Empty) return {.Id = Index(TiledEditorId::Frame)};
  TiledObjectMetaData piece{.Id = Index(inside)};
  AddProperty(piece, "frame", "1");
  return piece;
}

// Reads a marker, such as "My^12": colour, direction and number of cubes.
TiledObjectMetaData Reader::ReadMarker(std::string_view code) {
  const MatchType color = ParseColor(code.substr(1, 1));
  if (color == MatchType::Orange) Fail("there is no orange marker");
  const auto arrow = std::ranges::find(arrows, code[2], &Arrow::Code) - std::begin(arrows);
  const int capacity = ParseNumber(code.substr(3), 1, MaxCapacity);
  return MakeMarker(Index(color) * ArrowCount + int(arrow), capacity, _markerCount++);
}

// --- Writing drawings ---

class Writer {
 public:
  Writer(const LevelMetaData& level, std::string& result) : _level(level), _text(result) {}
  void Write();

 private:
  void WriteLine(std::string_view name, const std::vector<std::string>& words,
                 std::string_view separator = " ");
  void WriteGoals();
  void WritePotions();
  void WriteWalls();
  void WriteGroup(const GroupMetaData& group);
  void FindCoveredCells();
  void AddCoveredCells(int x, int y, CellOffset size);
  void WriteBoard();
  std::string GetCellCode(size_t cell) const;

  const LevelMetaData& _level;
  std::set<size_t> _coveredCells;  // cells covered by a big piece in another cell
  std::string& _text;
};

std::vector<std::string> ToTexts(const std::vector<int32_t>& numbers) {
  std::vector<std::string> texts;
  for (const int32_t number : numbers) texts.push_back(engine::ToText(number));
  return texts;
}

std::string Join(const std::vector<std::string>& words, std::string_view separator) {
  std::string text;
  for (const std::string& word : words) text += (text.empty() ? "" : std::string(separator)) + word;
  return text;
}

void Writer::Write() {
  if (_level.MoveCount > 0) WriteLine("moves", {engine::ToText(_level.MoveCount)});
  WriteLine("stars", ToTexts(_level.Stars));
  WriteGoals();
  WritePotions();
  WriteWalls();
  for (const GroupMetaData& group : _level.GroupList) WriteGroup(group);
  WriteBoard();
}

// Writes a line whose words are aligned with those of other lines. Writes nothing if there are no words.
void Writer::WriteLine(std::string_view name, const std::vector<std::string>& words,
                       std::string_view separator) {
  constexpr size_t begin = 7;
  const std::string gap(name.size() < begin ? begin - name.size() : 1, ' ');
  if (!words.empty()) _text += Format("{0}{1}{2}\n", name, gap, Join(words, separator));
}

void Writer::WriteGoals() {
  std::vector<std::string> goals;
  for (const GoalMetaData& goal : _level.GoalList) {
    std::string_view word = *goal.Name;
    for (const std::string_view end : {"goal", "cube"})
      if (word.ends_with(end)) word.remove_suffix(end.size());
    goals.push_back(Format("{0} {1}", goal.Count, word));
  }
  WriteLine("goals", goals, ", ");
}

void Writer::WritePotions() {
  std::vector<std::string> colors;
  for (const int32_t color : _level.PotionColorData) colors.emplace_back(1, GetColorCode(MatchType(color)));
  WriteLine("potions", colors);
}

// Writes one line for each wall, sorted by the property "order". The lines don't contain this number: when
// the drawing is read, the first wall gets 0, the second one 1, and so on.
void Writer::WriteWalls() {
  std::map<int, std::string> wallsByOrder;  // no two walls have the same order, whatever their colours
  for (const CellMetaData& cell : _level.CellList) {
    const TiledObjectMetaData& piece = *cell.TiledObject;
    const std::string name = PropertyOf(piece, "wall");
    if (name.empty()) continue;
    const std::string color(1, GetColorCode(MatchType(NumberOf(piece, "matchtype"))));
    wallsByOrder[NumberOf(piece, "order")] = Format("{0} {1} {2}", name, NumberOf(piece, "capacity"), color);
  }
  for (const auto& [order, wall] : wallsByOrder) WriteLine("wall", {wall});
}

// Returns a group's rule for its barrels: "barrel 2 0 1" for the stored weights "r:2,b:0,d:1".
std::string GetBarrelRule(std::string_view storedWeights) {
  std::string rule = "barrel";
  for (std::string_view weight : Split(storedWeights, ","))
    rule += Format(" {0}", weight.substr(weight.find(':') + 1));
  return rule;
}

// Writes a group, such as "2 d1 d2, every 10, columns 1 7". Pieces with a higher weight are listed
// repeatedly.
void Writer::WriteGroup(const GroupMetaData& group) {
  std::vector<std::string> pieces{group.Name->substr(std::string_view("group").size())};
  for (const TiledObjectMetaData& piece : group.Items)
    pieces.insert(pieces.end(), size_t(std::max(1, piece.Ratio)), GetPieceCode(TiledEditorId(piece.Id)));
  std::vector<std::string> parts{Join(pieces, " ")};
  if (group.DropInterval > 0) parts.push_back(Format("every {0}", group.DropInterval));
  if (group.Ratio != DefaultWeight) parts.push_back(Format("weight {0}", std::max(1, group.Ratio)));
  if (!group.DropPosList.empty()) parts.push_back("columns " + Join(ToTexts(group.DropPosList), " "));
  if (group.GeneratePerTurn > 0) parts.push_back(Format("turn {0}", group.GeneratePerTurn));
  if (group.UseForDrop != 1) parts.emplace_back("start");  // only on the initial board
  if (!group.BarrelWeights.empty()) parts.push_back(GetBarrelRule(group.BarrelWeights));
  WriteLine("group", parts, ", ");
}

// Finds the cells covered by big pieces. Goes through each column from the bottom up, like the level builder.
void Writer::FindCoveredCells() {
  const int boardHeight = BoardHeight(_level);  // big pieces can't wait above the board
  for (int x = 0; x < _level.Width; ++x)
    for (int y = 0; y < boardHeight; ++y) {
      const TiledObjectMetaData& piece = *_level.CellList[_level.CellIndex(x, y)].TiledObject;
      const auto id = TiledEditorId(piece.Id);
      if (_coveredCells.contains(_level.CellIndex(x, y)) || AsGroupId(id) != GroupId::None) continue;
      AddCoveredCells(x, y, SizeOf(AsItemType(id), Direction(NumberOf(piece, "direction"))));
    }
}

// Adds the cells that a piece at (x, y) covers to its right and above, without its own cell.
void Writer::AddCoveredCells(int x, int y, CellOffset size) {
  const int endX = std::min(x + size.X, _level.Width), endY = std::min(y + size.Y, BoardHeight(_level));
  for (int right = x; right < endX; ++right)
    for (int up = y; up < endY; ++up)
      if (right != x || up != y) _coveredCells.insert(_level.CellIndex(right, up));
}

// Writes the board with aligned columns.
void Writer::WriteBoard() {
  FindCoveredCells();
  const auto columns = size_t(_level.Width);
  std::vector<size_t> widths(columns);
  for (size_t i = 0; i < _level.CellList.size(); ++i)
    widths[i % columns] = std::max(widths[i % columns], GetCellCode(i).size());
  _text += "board\n";
  for (size_t rowStart = 0; rowStart < _level.CellList.size(); rowStart += columns) {
    std::string line;
    for (size_t x = 0; x < columns; ++x) {
      const std::string code = GetCellCode(rowStart + x);
      line += code + std::string(widths[x] - code.size() + 1, ' ');
    }
    const bool isSeparator = _level.CellList[rowStart].TiledObject->Id == Index(TiledEditorId::Seperator);
    if (isSeparator) line = std::string(std::max<size_t>(3, line.size() - 1), '-');
    _text += "  " + line.substr(0, line.find_last_not_of(' ') + 1) + "\n";
  }
}

// Returns the code of a marker, such as "My^12": colour, direction and number of cubes.
std::string GetMarkerCode(const TiledObjectMetaData& marker) {
  const int variant = VariantOf(ItemType::Blaster, TiledEditorId(marker.Id));
  const char color = GetColorCode(MatchType(variant / ArrowCount)), arrow = arrows[variant % ArrowCount].Code;
  return std::string{'M', color, arrow} + PropertyOf(marker, "capacity");
}

// Returns the code of a piece, including its cage or its properties. Reader::ReadPiece reads these codes.
std::string GetFullPieceCode(const TiledObjectMetaData& piece) {
  const auto id = TiledEditorId(piece.Id);
  if (id == TiledEditorId::Seperator) return "-";  // WriteBoard draws a line of dashes in place of its row
  if (id == TiledEditorId::Frame) return "[-]";
  if (!PropertyOf(piece, "frame").empty()) return "[" + GetPieceCode(id) + "]";
  return VariantOf(ItemType::Blaster, id) >= 0 ? GetMarkerCode(piece) : GetPieceCode(id);
}

// Returns the code of a cell: its piece, then marks for a wall, a bubble and ivy.
std::string Writer::GetCellCode(size_t cell) const {
  const CellMetaData& data = _level.CellList[cell];
  const TiledObjectMetaData& piece = *data.TiledObject;
  std::string code = _coveredCells.contains(cell) ? "+" : GetFullPieceCode(piece);
  if (const std::string wall = PropertyOf(piece, "wall"); !wall.empty()) code += "/" + wall;
  if (data.BubbleCount > 0) code += "*";
  if (data.CellItemId > 0) code += "~";
  return code;
}

}  // namespace

std::string LevelDrawingError::MessageIn(const std::filesystem::path& file) const {
  return Format("{0}:{1}: {2}", file.string(), Line, what());
}

TiledObjectMetaData MakeMarker(int variant, int capacity, int order) {
  TiledObjectMetaData marker{.Id = Index(GetItemInfo(ItemType::Blaster).EditorIds[size_t(variant)])};
  AddProperty(marker, "direction", engine::ToText(Index(arrows[variant % ArrowCount].Facing)));
  AddCollector(marker, {capacity, MatchType(variant / ArrowCount), order});
  return marker;
}

std::string PropertyOf(const TiledObjectMetaData& piece, std::string_view key) {
  for (const MapFieldEntry& entry : piece.Properties)
    if (entry.key == key) return *entry.value;
  return "";
}

int NumberOf(const TiledObjectMetaData& piece, std::string_view key) {
  return engine::ToNumber<int>(PropertyOf(piece, key)).value_or(0);
}

std::string WriteLevelDrawing(const LevelMetaData& level) {
  std::string text;
  Writer(level, text).Write();
  return text;
}

LevelDrawing ParseLevelDrawing(std::string_view text) {
  LevelDrawing drawing;
  Reader(drawing).Read(text);
  return drawing;
}

LevelMetaData ReadLevelDrawing(std::string_view text) {
  LevelDrawing drawing = ParseLevelDrawing(text);
  CheckLevelDrawing(drawing);
  return std::move(drawing.Level);
}

}  // namespace game
