#include "engine/text_style.h"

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

std::optional<TextStyle> TextStyle::Find(std::string_view name) {
  const size_t end = name.find(' ');
  const std::string_view rest = end == name.npos ? "" : name.substr(end + 1);
  TextStyle style;
  const auto size = std::find_if(std::begin(NamedSizes), std::end(NamedSizes),
                                 [&](const NamedSize& s) { return s.Name == name.substr(0, end); });
  if (size == std::end(NamedSizes)) return {};
  style.Size = size->Size;
  style.ExtraBold = size->ExtraBold || !rest.empty();
  if (rest.empty() || rest == "ExtraBold") return style;
  const auto background =
      std::find_if(std::begin(Backgrounds), std::end(Backgrounds),
                   [&](const Background& g) { return rest.starts_with("on ") && g.Name == rest.substr(3); });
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
