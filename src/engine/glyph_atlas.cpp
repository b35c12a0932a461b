#include "engine/glyph_atlas.h"

#include <algorithm>
#include <vector>

#include "engine/text_style.h"

namespace engine {
namespace {
// A glyph that was drawn within this number of frames may still be on the screen.
constexpr uint32_t OnScreenFrames = 10;
constexpr uint32_t MaxUnusedFrames = 300;

// Glyphs that WarmUp draws: all of these letters in each of these styles.
constexpr std::string_view WarmLetters =
    "0123456789:,+eaintrosldumcphgbvfykwzjxqABCDEFGHIJKLMNOPRSTUVWYZ.!?'";
constexpr std::string_view WarmStyles[] = {"Text", "Title on green", "Label on green", "Small", "Number"};
constexpr int WarmedPerFrame = 5;
}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::Get(const Fonts::GlyphInfo& letter, int emPixels, bool outline) {
  const uint64_t key = uint64_t{letter.Code} << 32 | uint64_t(emPixels) << 8 | uint64_t(letter.Face) << 2 |
                       uint64_t(letter.ExtraBold) << 1 | uint64_t(outline);
  const auto [entry, isNew] = _glyphs.try_emplace(key);
  Glyph& glyph = entry->second;
  glyph.LastUsedFrame = _frame;
  if (!isNew || (outline && letter.Face == Typeface::Emoji)) return glyph;
  // Without a screen, every glyph is a single pixel.
  const Fonts::GlyphImage shape = _renderer.HasPixels()
                                      ? Fonts::Instance().Draw(letter, emPixels, outline ? OutlineWidth : 0)
                                      : Fonts::GlyphImage{Image(1, 1)};
  if (!shape.Pixels.Width) return glyph;
  while (_atlas.IsFullFor(shape.Pixels) && MakeRoom()) {
  }
  glyph = {_atlas.Add(_renderer, shape.Pixels), shape.Left, shape.Top, _frame};
  return glyph;
}

// Removes the least recently used quarter of the glyphs that aren't on the screen. Returns false if all
// glyphs are on the screen.
bool GlyphAtlas::MakeRoom() {
  std::vector<uint32_t> unused;
  for (const auto& [key, glyph] : _glyphs)
    if (const uint32_t frames = _frame - glyph.LastUsedFrame; frames > OnScreenFrames)
      unused.push_back(frames);
  if (unused.empty()) return false;
  const auto limit = unused.begin() + std::ptrdiff_t(unused.size()) * 3 / 4;
  std::ranges::nth_element(unused, limit);
  RemoveUnused(*limit);
  return true;
}

void GlyphAtlas::RemoveUnused(uint32_t framesUnused) {
  std::erase_if(_glyphs, [&](const auto& entry) {
    const Glyph& glyph = entry.second;
    if (_frame - glyph.LastUsedFrame < framesUnused) return false;
    _atlas.Remove(_renderer, glyph.Region);
    return true;
  });
}

void GlyphAtlas::Trim() {
  ++_frame;
  if (_atlas.PageCount() > 1 && _frame % MaxUnusedFrames == 0) RemoveUnused(MaxUnusedFrames);
}

void GlyphAtlas::WarmUp(float unitPixels) {
  constexpr int all = int(std::size(WarmStyles) * WarmLetters.size());
  for (const int end = std::min(_warmedCount + WarmedPerFrame, all); _warmedCount < end; ++_warmedCount) {
    const TextStyle style = *TextStyle::Find(WarmStyles[size_t(_warmedCount) / WarmLetters.size()]);
    const char32_t letter = char32_t(WarmLetters[size_t(_warmedCount) % WarmLetters.size()]);
    const Fonts::GlyphInfo& found = Fonts::Instance().Find(letter, style.ExtraBold);
    const int emPixels = int(std::lround(style.Size * unitPixels));
    Get(found, emPixels, false);
    if (style.Outline) Get(found, emPixels, true);
  }
}

}  // namespace engine
