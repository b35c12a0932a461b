// Text styles: five sizes, in colours that suit the background.
#pragma once

#include <optional>
#include <string_view>

#include "engine/math.h"
#include "engine/value.h"

namespace engine {

// Size, weight and colours of text. The name of a style is a size with an optional background, such as "Text"
// or "Title on green". Styles without a background are for panels that look like paper.
//   Number, Title, Label, Text, Small    from the biggest to the smallest; the first three are extra bold
//   on green, blue, red, yellow, purple, grey, wood, felt    white and extra bold, with an outline and a hard
//                                                            shadow in a dark shade of this colour
//   Text ExtraBold, Small ExtraBold    extra bold text on paper
struct TextStyle {
  float Size = 0.35f;  // em height in the units of the screen designs (a phone is 7 wide)
  bool ExtraBold = false;
  engine::Color Color{0x4A / 255.0f, 0x24 / 255.0f, 0x18 / 255.0f, 1};  // dark brown, for text on paper
  std::optional<engine::Color> Outline{};

  bool operator==(const TextStyle&) const = default;
  static std::optional<TextStyle> Find(std::string_view name);
};

// Thickness of the outline on all sides, and distance of the shadow below the letters, both in em.
inline constexpr float OutlineWidth = 0.07f;
inline constexpr float ShadowDrop = 0.05f;

// Finds the style that a template refers to by name.
bool ReadField(const Value& value, TextStyle& field);

}  // namespace engine
