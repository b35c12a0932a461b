// Text layout: positions of letters, line breaks, shrinking to fit. Pure functions, which know nothing about
// typefaces or the screen. Lengths are in em, the font size.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/enum_names.h"
#include "engine/math.h"

namespace engine {

inline constexpr float HalfCapitalHeight = 0.365f;
inline constexpr float LineHeight = 1.15f;

struct Letter {
  char32_t Code = 0;
  float Size = 1;                        // relative to the size of the text
  std::optional<engine::Color> Color{};  // if empty, the colour of the text is used
  float Advance = 0;                     // to the next letter, at size 1
  float Kerning = 0;                     // added before the letter, unless it is the first one in its line

  // Quality of a line break before the letter, from the worst to the best.
  enum BreakQuality : int8_t {
    NoBreak = -1,
    AnyBreak,       // wherever a line may end
    AfterWord,      // not within a word, even if the language has no spaces
    AfterClause,    // after a part of a sentence
    AfterSentence,  // after a whole sentence
  } Break = NoBreak;
  // Odd if the text runs from right to left here, and higher for text within text of the other direction.
  uint8_t DirectionLevel = 0;
};

// Returns the letters of text with markup: <size=80%>…</size>, <color=#RRGGBB>…</color>. Unknown and
// incomplete tags are shown as they are. For names and messages from other players, use ReadPlain.
std::vector<Letter> ReadMarkup(std::string_view utf8);
// Returns the letters of a name or message from another player. Markup in it is kept as ordinary text.
std::vector<Letter> ReadPlain(std::string_view utf8);

enum class Align : uint8_t { Center, Left, Right };
ValueNames EnumNames(Align);
// Returns the position of the left end of a line, relative to the origin of the text.
float LeftEnd(Align align, float lineWidth);

struct TextBox {
  float Width = 0;     // maximum width; 0 for no limit
  int Lines = 0;       // maximum number of lines; 1 never wraps, 0 for no limit
  float MinScale = 1;  // smallest factor by which text is shrunk to fit
  float Spacing = 0;   // added after each letter
  engine::Align Align = engine::Align::Center;
  bool FromTop = false;        // whether the origin is at the first line, not in the middle of all lines
  bool LastLines = false;      // if there are too many lines, keeps the last ones instead of the first
  bool CutsLongLines = false;  // cuts off the ends of lines that are too long even at the smallest size
  bool operator==(const TextBox&) const = default;
};

struct TextLayout {
  struct Line {
    size_t Begin, End;  // indices of letters, without spaces at the end of the line
    float Width;
  };
  float Size = 1;  // factor by which the text was scaled to fit
  float Width = 0;
  std::vector<Line> Lines;
  // Position of each letter, after scaling: the start of its baseline. y points up, and the origin is at half
  // the height of the capital letters. Letters that aren't on any line, such as spaces at line breaks, have
  // no valid position.
  std::vector<Vec2> Positions;
};

// Finds the largest size at which the text fits into the box, and breaks it into lines. If there are too many
// lines even at the smallest size, some are left out. Centred lines get about the same length.
TextLayout LayOut(std::span<const Letter> letters, const TextBox& box);

}  // namespace engine
