// Where each letter of a text stands. Pure functions: they know nothing of typefaces or of the screen.
// Lengths are in em, the size of the type.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/enum_names.h"
#include "engine/math.h"

namespace engine {

// Half the height of the capital letters.
inline constexpr float CapitalMiddle = 0.365f;

struct Letter {
  char32_t Code = 0;
  float Size = 1;                        // of the size of the text
  std::optional<engine::Color> Color{};  // none: the colour of the text
  float Advance = 0;                     // to the next letter, at size 1
  float Kerning = 0;                     // added before it when another letter stands before it in the line
};

// The letters of our own words, with the markup taken out: <size=80%>…</size>, <color=#RRGGBB>…</color>.
// Unknown and unfinished marks are shown as they are.
std::vector<Letter> ReadMarkup(std::string_view utf8);
// The letters exactly as they stand, for the names and messages of other people.
std::vector<Letter> ReadPlain(std::string_view utf8);

// Whether a line may end between two letters: at blanks and after hyphens, between Chinese and Japanese
// characters, but never at a no-break space, before a closing mark or after an opening one.
bool MayBreak(char32_t before, char32_t after);

enum class Align : uint8_t { Center, Left, Right };
ValueNames EnumNames(Align);

struct TextBox {
  float Width = 0;         // 0: no limit
  int Lines = 0;           // the most lines; 1 never wraps, 0 is no limit
  float SmallestSize = 1;  // what doesn't fit is made smaller, down to this
  float Spacing = 0;       // added after each letter
  float LineHeight = 1.15f;
  engine::Align Align = engine::Align::Center;
  bool FromTop = false;    // false: the middle of all lines lies at the origin; true: the first line
  bool LastLines = false;  // of too many lines the last ones are kept, else the first ones
  bool Cuts = false;       // what is still too long for its line is left out
  bool operator==(const TextBox&) const = default;
};

struct TextLayout {
  struct Line {
    size_t Begin, End;  // letters; blanks at the end of the line are not part of it
    float Width;
  };
  float Size = 1;  // what the text was scaled by to fit
  float Width = 0;
  std::vector<Line> Lines;
  // For each letter the start of its baseline, y upwards, scaled already. The origin is the middle of the
  // capital letters. Letters outside of all lines have none.
  std::vector<Vec2> Places;
};

// The largest size at which the text fits into the box, and its lines. Lines beyond the box are left out.
// Centred lines are about equally long.
TextLayout LayOut(std::span<const Letter> letters, const TextBox& box);

}  // namespace engine
