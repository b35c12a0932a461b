#include "levels/level_drawing.h"

#include <algorithm>
#include <iterator>

#include "engine/format.h"
#include "levels/direction.h"
#include "levels/item_catalogue.h"
#include "levels/level_codes.h"
#include "levels/wall_signs.h"

namespace game {
namespace {

using engine::Format;
using Words = std::vector<std::string_view>;

constexpr int MaxGoals = 4, LastGroup = 11, LastColumn = 8;
constexpr int MaxCount = 999, MaxScore = 10'000'000;
constexpr int MaxCapacity = 99;     // of blasters and walls
constexpr int DefaultWeight = 100;  // of a group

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

// Cuts off and returns the first part of a cell's code: the piece, or one of the marks after the piece ("*",
// "~", "/a").
std::string_view ReadPart(std::string_view& code) {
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

class Reader {
 public:
  LevelDrawing Read(std::string_view text);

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
  void ReadRow(const Words& row);
  CellMetaData ReadCell(std::string_view code);
  TiledObjectMetaData ReadPiece(std::string_view code);
  TiledObjectMetaData ReadMarker(std::string_view code);

  LevelDrawing _drawing;
  LevelMetaData& _level = _drawing.Level;
  int _line = 0;
  bool _isInBoard = false;
  std::map<std::string, Collector, std::less<>> _walls;
  int _markers = 0;
};

LevelDrawing Reader::Read(std::string_view text) {
  while (!text.empty()) {
    ++_line;
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    ReadLine(line.substr(0, line.find('#')));
  }
  _drawing.LastLine = _line;
  PlaceWallSigns(_level);
  return std::move(_drawing);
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
  const auto reader = readers.find(words[0]);
  if (reader == readers.end() && _isInBoard) return ReadRow(words);
  _isInBoard = words[0] == "board";
  if (_isInBoard) return;
  if (reader == readers.end()) Fail(Format("unexpected word {0}", words[0]));
  (this->*reader->second)(line.substr(size_t(words[0].end() - line.begin())));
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

void Reader::ReadGroupRule(const Words& words, GroupMetaData& group) const {
  const std::string_view rule = words.empty() ? "" : words[0];
  const Words numbers(words.begin() + !words.empty(), words.end());
  if (rule == "columns") {
    for (std::string_view column : numbers) group.DropPosList.push_back(ParseNumber(column, 0, LastColumn));
  } else if (rule == "every") {
    group.DropInterval = ParseSingleNumber(numbers, 1, MaxCount);
  } else if (rule == "weight") {
    group.Ratio = ParseSingleNumber(numbers, 1, 100);
  } else if (rule == "turn") {
    group.GeneratePerTurn = ParseSingleNumber(numbers, 1, MaxCount);
  } else if (rule == "start" && numbers.empty()) {
    group.UseForDrop = 0;
  } else if (rule == "barrel") {
    if (numbers.size() != 3) Fail("a barrel needs three weights, for rocket, bomb and disco ball");
    int weights[3];
    std::transform(numbers.begin(), numbers.end(), weights,
                   [&](std::string_view word) { return ParseNumber(word, 0, 100); });
    if (weights[0] + weights[1] + weights[2] == 0) Fail("one of the barrel weights must be positive");
    group.BarrelWeights = Format("r:{0},b:{1},d:{2}", weights[0], weights[1], weights[2]);
  } else {
    Fail(Format("invalid group rule \"{0}\"", rule));
  }
}

// --- The board ---

// Reads a row of the board, a row of the pieces that wait above it, or the dashes between the two.
void Reader::ReadRow(const Words& row) {
  const bool isShelf = row.size() == 1 && row[0].starts_with("---");
  if (_drawing.RowLines.empty()) _level.Width = int(row.size());
  if (!isShelf && int(row.size()) != _level.Width)
    Fail(Format("{0} cells instead of {1}", row.size(), _level.Width));
  _drawing.RowLines.push_back(_line);
  ++_level.Height;
  for (int x = 0; x < _level.Width; ++x) {
    const std::string_view code = isShelf ? "-" : row[size_t(x)];
    if (code == "+") _drawing.CoveredCells.insert(_level.CellList.size());
    _level.CellList.push_back(ReadCell(code));
    if (isShelf && x == 0) _level.CellList.back().TiledObject->Id = Index(TiledEditorId::Seperator);
  }
}

// Reads a cell, such as "1", "d1*" or "[y]~/a".
CellMetaData Reader::ReadCell(std::string_view code) {
  CellMetaData cell{.TiledObject = ReadPiece(ReadPart(code))};
  while (!code.empty()) {
    const std::string_view mark = ReadPart(code);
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

TiledObjectMetaData Reader::ReadPiece(std::string_view code) {
  if (code.starts_with('[') && code.ends_with(']')) {
    const TiledEditorId inside = ParsePiece(code.substr(1, code.size() - 2));
    if (inside == TiledEditorId::None) Fail("a cage needs a cell");
    if (inside == TiledEditorId::Empty) return {.Id = Index(TiledEditorId::Frame)};
    TiledObjectMetaData piece{.Id = Index(inside)};
    AddProperty(piece, "frame", "1");
    return piece;
  }
  const bool isMarker =
      code.size() > 3 && code[0] == 'M' && ParseColorCode(code.substr(1, 1)) != MatchType::None;
  return isMarker ? ReadMarker(code) : TiledObjectMetaData{.Id = Index(ParsePiece(code))};
}

// Reads a marker, such as "My^12": colour, direction and number of cubes.
TiledObjectMetaData Reader::ReadMarker(std::string_view code) {
  const auto arrow = std::ranges::find(arrows, code[2], &Arrow::Code);
  if (arrow == std::end(arrows)) return {.Id = Index(ParsePiece(code))};
  const MatchType color = ParseColor(code.substr(1, 1));
  if (color == MatchType::Orange) Fail("there is no orange marker");
  const int variant = Index(color) * int(std::size(arrows)) + int(arrow - arrows);
  return MakeMarker(variant, ParseNumber(code.substr(3), 1, MaxCapacity), _markers++);
}

// --- Writing drawings ---

class Writer {
 public:
  explicit Writer(const LevelMetaData& level) : _level(level) {}
  std::string Write();

 private:
  void WriteLine(std::string_view name, const std::vector<std::string>& words,
                 std::string_view separator = " ");
  void WriteGoals();
  void WriteWalls();
  void WriteGroup(const GroupMetaData& group);
  void FindCoveredCells();
  void WriteBoard();
  std::string CellCode(size_t cell) const;

  const LevelMetaData& _level;
  std::set<size_t> _coveredCells;  // cells covered by a big piece in another cell
  std::string _text;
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

std::string Writer::Write() {
  if (_level.MoveCount > 0) WriteLine("moves", {engine::ToText(_level.MoveCount)});
  WriteLine("stars", ToTexts(_level.Stars));
  WriteGoals();
  std::vector<std::string> potions;
  for (const int32_t color : _level.PotionColorData) potions.emplace_back(1, GetColorCode(MatchType(color)));
  WriteLine("potions", potions);
  WriteWalls();
  for (const GroupMetaData& group : _level.GroupList) WriteGroup(group);
  WriteBoard();
  return std::move(_text);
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

// Writes one line for each wall, sorted by the property "order". The lines don't contain this number: when
// the drawing is read, the first wall gets 0, the second one 1, and so on.
void Writer::WriteWalls() {
  std::map<int, std::string> walls;
  for (const CellMetaData& cell : _level.CellList) {
    const TiledObjectMetaData& piece = *cell.TiledObject;
    const std::string wall = PropertyOf(piece, "wall");
    if (wall.empty()) continue;
    const auto number = [&](std::string_view key) {
      return engine::ToNumber<int>(PropertyOf(piece, key)).value_or(0);
    };
    walls[number("order")] = Format("{0} {1} {2}", wall, number("capacity"),
                                    std::string(1, GetColorCode(MatchType(number("matchtype")))));
  }
  for (const auto& [order, wall] : walls) WriteLine("wall", {wall});
}

void Writer::WriteGroup(const GroupMetaData& group) {
  std::vector<std::string> pieces{group.Name->substr(std::string_view("group").size())};
  for (const TiledObjectMetaData& piece : group.Items)
    pieces.insert(pieces.end(), size_t(std::max(1, piece.Ratio)), GetPieceCode(TiledEditorId(piece.Id)));
  std::vector<std::string> parts{Join(pieces, " ")};
  if (group.DropInterval > 0) parts.push_back(Format("every {0}", group.DropInterval));
  if (group.Ratio != DefaultWeight) parts.push_back(Format("weight {0}", std::max(1, group.Ratio)));
  if (!group.DropPosList.empty()) parts.push_back("columns " + Join(ToTexts(group.DropPosList), " "));
  if (group.GeneratePerTurn > 0) parts.push_back(Format("turn {0}", group.GeneratePerTurn));
  if (group.UseForDrop != 1) parts.emplace_back("start");
  if (!group.BarrelWeights.empty()) {
    std::string weights = "barrel";
    for (const std::string_view weight : Split(group.BarrelWeights, ","))
      weights += Format(" {0}", weight.substr(weight.find(':') + 1));
    parts.push_back(weights);
  }
  WriteLine("group", parts, ", ");
}

// Finds the cells covered by big pieces, which extend to the right and upwards. Goes through each column from
// the bottom up, like the level builder.
void Writer::FindCoveredCells() {
  const int width = _level.Width, height = BoardHeight(_level);
  const auto indexOf = [&](int x, int y) { return size_t(x + (_level.Height - 1 - y) * width); };
  for (int x = 0; x < width; ++x)
    for (int y = 0; y < height; ++y) {
      const TiledObjectMetaData& piece = *_level.CellList[indexOf(x, y)].TiledObject;
      const TiledEditorId id = TiledEditorId(piece.Id);
      if (_coveredCells.contains(indexOf(x, y)) || AsGroupId(id) != GroupId::None) continue;
      const auto direction = engine::ToNumber<int>(PropertyOf(piece, "direction")).value_or(0);
      const CellOffset size = SizeOf(AsItemType(id), Direction(direction));
      for (int right = x; right < std::min(x + size.X, width); ++right)
        for (int up = y; up < std::min(y + size.Y, height); ++up)
          if (right != x || up != y) _coveredCells.insert(indexOf(right, up));
    }
}

// Writes the board with aligned columns.
void Writer::WriteBoard() {
  FindCoveredCells();
  const auto width = size_t(_level.Width);
  std::vector<size_t> widths(width);
  for (size_t i = 0; i < _level.CellList.size(); ++i)
    widths[i % width] = std::max(widths[i % width], CellCode(i).size());
  _text += "board\n";
  for (size_t row = 0; row < _level.CellList.size(); row += width) {
    std::string line = " ";
    for (size_t x = 0; x < width; ++x) {
      const std::string code = CellCode(row + x);
      line += " " + code + std::string(widths[x] - code.size(), ' ');
    }
    if (_level.CellList[row].TiledObject->Id == Index(TiledEditorId::Seperator))
      line.replace(2, line.npos, std::max<size_t>(3, line.size() - 2), '-');
    _text += line.substr(0, line.find_last_not_of(' ') + 1) + "\n";
  }
}

std::string Writer::CellCode(size_t cell) const {
  const CellMetaData& data = _level.CellList[cell];
  const TiledObjectMetaData& piece = *data.TiledObject;
  const auto id = TiledEditorId(piece.Id);
  const int variant = VariantOf(ItemType::Blaster, id);
  std::string code = GetPieceCode(id);
  if (_coveredCells.contains(cell))
    code = "+";
  else if (id == TiledEditorId::Frame)
    code = "[-]";
  else if (id == TiledEditorId::Seperator)
    code = "-";
  else if (!PropertyOf(piece, "frame").empty())
    code = "[" + code + "]";
  else if (variant >= 0)
    code = Format("M{0}{1}{2}", std::string(1, GetColorCode(MatchType(variant / int(std::size(arrows))))),
                  std::string(1, arrows[size_t(variant) % std::size(arrows)].Code),
                  PropertyOf(piece, "capacity"));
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
  constexpr int directionCount = int(std::size(arrows));
  TiledObjectMetaData marker{.Id = Index(GetItemInfo(ItemType::Blaster).EditorIds[size_t(variant)])};
  AddProperty(marker, "direction", engine::ToText(Index(arrows[variant % directionCount].Facing)));
  AddCollector(marker, {capacity, MatchType(variant / directionCount), order});
  return marker;
}

std::string PropertyOf(const TiledObjectMetaData& piece, std::string_view key) {
  for (const MapFieldEntry& entry : piece.Properties)
    if (entry.key == key) return *entry.value;
  return "";
}

std::string WriteLevelDrawing(const LevelMetaData& level) { return Writer(level).Write(); }

LevelDrawing ParseLevelDrawing(std::string_view text) { return Reader().Read(text); }

LevelMetaData ReadLevelDrawing(std::string_view text) {
  LevelDrawing drawing = ParseLevelDrawing(text);
  CheckLevelDrawing(drawing);
  return std::move(drawing.Level);
}

}  // namespace game
