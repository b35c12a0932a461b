#include "engine/text_style.h"

#include <algorithm>

namespace engine {
namespace {

struct NamedSize {
  std::string_view Name;
  float Size;
  bool ExtraBold;
};
constexpr NamedSize NamedSizes[] = {
    {"Number", 0.70f, true}, {"Title", 0.53f, true},  {"Label", 0.42f, true},
    {"Text", 0.35f, false},  {"Small", 0.28f, false},
};

struct Background {
  std::string_view Name;
  unsigned OutlineRgb;
};
constexpr Background Backgrounds[] = {
    {"green", 0x155226},  {"blue", 0x0F367C}, {"red", 0x6B0B2A},  {"yellow", 0x8F5205},
    {"purple", 0x3D1971}, {"grey", 0x3B4763}, {"wood", 0x5A3018}, {"felt", 0x3A2238},
};

Color FromRgb(unsigned rgb) {
  return {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
}

}  // namespace

// The name consists of a size ("Text"), which "ExtraBold" or a background ("on green") may follow.
std::optional<TextStyle> TextStyle::Find(std::string_view name) {
  const std::string_view sizeName = name.substr(0, name.find(' '));
  const std::string_view variant = name.substr(std::min(sizeName.size() + 1, name.size()));
  const auto size = std::ranges::find(NamedSizes, sizeName, &NamedSize::Name);
  if (size == std::end(NamedSizes)) return {};
  TextStyle style;
  style.Size = size->Size;
  style.ExtraBold = size->ExtraBold || !variant.empty();
  if (variant.empty() || variant == "ExtraBold") return style;
  if (!variant.starts_with("on ")) return {};
  const auto background = std::ranges::find(Backgrounds, variant.substr(3), &Background::Name);
  if (background == std::end(Backgrounds)) return {};
  style.Color = White;
  style.Outline = FromRgb(background->OutlineRgb);
  return style;
}

bool ReadField(const Value& value, TextStyle& field) {
  const auto style = TextStyle::Find(value.AsString());
  if (style) field = *style;
  return style.has_value();
}

}  // namespace engine
