#include "engine/glyph_atlas.h"

#include "engine/text_style.h"

namespace engine {
namespace {
constexpr int MostPages = 2;

// What is drawn ahead: digits first, in the styles that show them.
constexpr std::string_view WarmLetters =
    "0123456789:,+eaintrosldumcphgbvfykwzjxqABCDEFGHIJKLMNOPRSTUVWYZ.!?'";
constexpr std::string_view WarmStyles[] = {"Text", "Title on green", "Label on green", "Small", "Number"};
constexpr int WarmedPerFrame = 5;
}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::Get(const Fonts::Found& letter, int emPixels, bool outline) {
  const uint64_t key = uint64_t{letter.Code} << 32 | uint64_t(emPixels) << 8 | uint64_t(letter.Face) << 2 |
                       uint64_t(letter.ExtraBold) << 1 | uint64_t(outline);
  const auto [entry, isNew] = _glyphs.try_emplace(key);
  Glyph& glyph = entry->second;
  if (!isNew) return glyph;
  if (outline && letter.Face == Typeface::Emoji) return glyph;
  // Without a screen every letter is the same small piece.
  const Fonts::Shape shape = _renderer.HasPixels()
                                 ? Fonts::Instance().Draw(letter, emPixels, outline ? OutlineWidth : 0)
                                 : Fonts::Shape{Image(1, 1)};
  if (shape.Pixels.Width) glyph = {_atlas.Add(_renderer, shape.Pixels), shape.Left, shape.Top};
  return glyph;
}

void GlyphAtlas::Trim() {
  if (_atlas.PageCount() <= MostPages) return;
  _atlas.Clear(_renderer);
  _glyphs.clear();
}

void GlyphAtlas::WarmUp(float unitPixels) {
  constexpr int all = int(std::size(WarmStyles) * WarmLetters.size());
  for (const int end = std::min(_warmed + WarmedPerFrame, all); _warmed < end; ++_warmed) {
    const TextStyle style = *TextStyle::Find(WarmStyles[size_t(_warmed) / WarmLetters.size()]);
    const char32_t letter = char32_t(WarmLetters[size_t(_warmed) % WarmLetters.size()]);
    const Fonts::Found& found = Fonts::Instance().Find(letter, style.ExtraBold);
    const int emPixels = int(std::lround(style.Size * unitPixels));
    Get(found, emPixels, false);
    if (style.Outline) Get(found, emPixels, true);
  }
}

}  // namespace engine
