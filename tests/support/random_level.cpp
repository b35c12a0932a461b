#include "support/random_level.h"

#include <algorithm>
#include <random>
#include <string_view>
#include <vector>

#include "levels/level_drawing.h"

namespace game {
namespace {

using Codes = std::vector<std::string_view>;

constexpr std::string_view colors = "yrbg";

const Codes smallPieces = {"RH", "RV", "BO", "Dy", "Dg", "ba", "d1", "d4", "c1", "c2", "c3", "lb", "Ar", "Ab",
                           "y1", "g3", "je", "pi", "eg", "oy", "wm", "mc", "ho", "jo", "jc", "bb", "so", "mo",
                           "pe", "Py", "Pb", "2",  "st", "uf", "to", "gi", "co", "fw", "Vr", "Vg", "-"};
const Codes fixedPieces = {"ha", "f1", "f2", "e1", "e2", "bh"};
const Codes bigPieces = {"GD", "GP", "S4", "S5", "Sy", "Sb"};
const Codes fallingPieces = {"ba", "lb", "Ay", "pi", "oy", "wm", "ho", "jc",
                             "so", "pe", "uf", "co", "fw", "Vb", "d2", "Pg"};
const Codes goalNames = {"yellow",    "red",    "coloredballoon", "duck",         "balloon", "pinata",
                         "lightbulb", "crate",  "vase",           "coloredcrate", "bubble",  "giantduck",
                         "egg",       "carrot", "jelly",          "can",          "frame",   "giantpinata",
                         "oyster",    "soda",   "watermelon",     "honey",        "diamond", "metalcrate",
                         "billboard", "soap",   "mole",           "penguin",      "bird",    "potion",
                         "stone",     "ufo",    "hanoi",          "gift",         "coconut", "ivy",
                         "easteregg"};

class LevelGenerator {
 public:
  explicit LevelGenerator(unsigned seed) : _random(seed) {}
  std::string Generate();

 private:
  int RandomBelow(int end) { return int((_random() >> 8) % unsigned(end)); }
  std::string PickRandom(const Codes& codes) {
    return std::string(codes[size_t(RandomBelow(int(codes.size())))]);
  }
  std::string& At(int x, int y) { return _cells[size_t(y * _width + x)]; }
  std::string AddRandomCover(std::string piece);
  std::string PickPiece(int y);
  void PutBig(const std::string& code, int y, int width, int height);
  void PutWall();
  std::string Text(const std::string& goalNames) const;
  std::string PickGoals();

  std::minstd_rand _random;
  int _width = 0, _height = 0;
  std::string _rules;
  std::vector<std::string> _cells;  // row by row, from the bottom up
};

bool IsValidLevel(const std::string& text) {
  try {
    ReadLevelDrawing(text);
    return true;
  } catch (const LevelDrawingError&) {
    return false;
  }
}

std::string LevelGenerator::AddRandomCover(std::string piece) {
  const bool bubbles = piece != "st" && piece != "bb";
  switch (RandomBelow(16)) {
    case 0:
      return piece + "~";
    case 1:
      return piece + (bubbles ? "*" : "");
    case 2:
      return "[" + piece + "]";
    case 3:
      return RandomBelow(2) ? "[" + piece + "]~" : piece + (bubbles ? "*~" : "~");
    default:
      return piece;
  }
}

std::string LevelGenerator::PickPiece(int y) {
  if (y == 0 && RandomBelow(4) == 0) return PickRandom(fixedPieces) + (RandomBelow(6) == 0 ? "~" : "");
  if (RandomBelow(16) == 0) return ".";
  return AddRandomCover(RandomBelow(5) < 3 ? std::string(1, colors[size_t(RandomBelow(4))])
                                           : PickRandom(smallPieces));
}

// Puts a big piece at a random position in the row, unless it would overlap another big one.
void LevelGenerator::PutBig(const std::string& code, int y, int width, int height) {
  const int x = RandomBelow(_width - width + 1);
  for (int i = 0; i < width * height; ++i)
    if (At(x + i % width, y + i / width).find_first_of("+GSM/") != std::string::npos ||
        At(x + i % width, y + i / width) == "CT")
      return;
  for (int i = 0; i < width * height; ++i) At(x + i % width, y + i / width) = "+";
  At(x, y) = code;
}

void LevelGenerator::PutWall() {
  const int x = RandomBelow(_width - 1), y = 1 + RandomBelow(_height - 2), cells = 2 + 2 * RandomBelow(2);
  for (int i = 0; i < cells; ++i)
    if (At(x + i % 2, y + i / 2).find_first_of("+GSMC.") != std::string::npos) return;
  for (int i = 0; i < cells; ++i) {
    std::string& cell = At(x + i % 2, y + i / 2);
    if (cell.find_first_of("[*") != std::string::npos) cell = "y";
    cell += "/a";
  }
  _rules = "wall a " + std::to_string(3 + RandomBelow(9)) + " " + colors[size_t(RandomBelow(4))] + "\n";
}

std::string LevelGenerator::Text(const std::string& wanted) const {
  std::string text = "moves 900\nstars 100 200 300\ngoals " + wanted +
                     "\n"
                     "group 1 y r b g\n" +
                     _rules + "board\n";
  for (int y = _height - 1; y >= 0; --y) {
    for (int x = 0; x < _width; ++x) text += " " + _cells[size_t(y * _width + x)];
    text += "\n";
  }
  return text;
}

std::string LevelGenerator::PickGoals() {
  std::string wanted;
  for (int tries = 0, found = 0; tries < 60 && found < 3; ++tries) {
    const std::string goal = PickRandom(goalNames);
    if (wanted.find(goal) != std::string::npos) continue;
    for (int count = 1 + RandomBelow(9); count > 0; count /= 2) {
      const std::string more = wanted + (wanted.empty() ? "" : ", ") + std::to_string(count) + " " + goal;
      if (!IsValidLevel(Text(more))) continue;
      wanted = more;
      ++found;
      break;
    }
  }
  return wanted;
}

std::string LevelGenerator::Generate() {
  _width = 5 + RandomBelow(5), _height = 5 + RandomBelow(5);
  _rules = "group 2 br, start, barrel 2 1 1\ngroup 3 " + PickRandom(fallingPieces) + " " +
           PickRandom(fallingPieces) + ", every 12\n";
  const std::string rules = _rules;
  for (int i = 0; i < _width * _height; ++i) _cells.push_back(PickPiece(i / _width));
  if (RandomBelow(3) == 0) PutBig("CT", 0, 2, 2);
  for (int i = RandomBelow(4); i > 0; --i) PutBig(PickRandom(bigPieces), RandomBelow(_height - 1), 2, 2);
  for (int i = RandomBelow(3); i > 0; --i) {
    const bool up = RandomBelow(2);
    const std::string count = std::to_string(1 + RandomBelow(12)), color(1, colors[size_t(RandomBelow(4))]);
    PutBig("M" + color + (up ? (RandomBelow(2) ? "^" : "v") : (RandomBelow(2) ? "<" : ">")) + count,
           RandomBelow(_height - 1), up ? 1 : 2, up ? 2 : 1);
  }
  if (RandomBelow(3) == 0) PutWall();
  if (_rules != rules) _rules = rules + _rules;
  return Text(PickGoals());
}

}  // namespace

std::string DrawRandomLevel(unsigned seed) { return LevelGenerator(seed).Generate(); }

}  // namespace game
