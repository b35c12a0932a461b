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

// Packs everything that determines the look of a glyph into one number, as a key for the cache.
uint64_t GlyphKey(const Fonts::GlyphInfo& letter, int emPixels, bool outline) {
  return uint64_t{letter.Code} << 32 | uint64_t(emPixels) << 8 | uint64_t(letter.Face) << 2 |
         uint64_t(letter.ExtraBold) << 1 | uint64_t(outline);
}
}  // namespace

const GlyphAtlas::Glyph& GlyphAtlas::Get(const Fonts::GlyphInfo& letter, int emPixels, bool outline) {
  const auto [entry, isNew] = _glyphs.try_emplace(GlyphKey(letter, emPixels, outline));
  Glyph& glyph = entry->second;
  glyph.LastUsedFrame = _frame;
  const bool hasShape = !outline || letter.Face != Typeface::Emoji;  // emoji have no outline
  if (isNew && hasShape) Draw(glyph, letter, emPixels, outline);
  return glyph;
}

// Draws a new glyph and copies it to a page, unless nothing of it is visible.
void GlyphAtlas::Draw(Glyph& glyph, const Fonts::GlyphInfo& letter, int emPixels, bool outline) {
  // Without a screen, every glyph is a single pixel.
  const Fonts::GlyphImage shape = _renderer.HasPixels()
                                      ? Fonts::Instance().Draw(letter, emPixels, outline ? OutlineWidth : 0)
                                      : Fonts::GlyphImage{Image(1, 1)};
  if (!shape.Pixels.Width) return;
  while (_atlas.IsFullFor(shape.Pixels))
    if (!MakeRoom()) break;
  glyph.Region = _atlas.Add(shape.Pixels);
  glyph.Left = shape.Left;
  glyph.Top = shape.Top;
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

// Removes the glyphs that haven't been drawn for this number of frames.
void GlyphAtlas::RemoveUnused(uint32_t framesUnused) {
  std::erase_if(_glyphs, [&](const auto& entry) {
    const Glyph& glyph = entry.second;
    if (_frame - glyph.LastUsedFrame < framesUnused) return false;
    _atlas.Remove(glyph.Region);
    return true;
  });
}

void GlyphAtlas::EndFrame() {
  ++_frame;
  if (_atlas.PageCount() > 1 && _frame % MaxUnusedFrames == 0) RemoveUnused(MaxUnusedFrames);
}

void GlyphAtlas::WarmUp(float unitPixels) {
  constexpr size_t total = std::size(WarmStyles) * WarmLetters.size();
  for (int i = 0; i < WarmedPerFrame && _warmedCount < total; ++i, ++_warmedCount) {
    const TextStyle style = *TextStyle::Find(WarmStyles[_warmedCount / WarmLetters.size()]);
    const char32_t letter = char32_t(WarmLetters[_warmedCount % WarmLetters.size()]);
    const Fonts::GlyphInfo& found = Fonts::Instance().Find(letter, style.ExtraBold);
    const int emPixels = int(std::lround(style.Size * unitPixels));
    // Get draws the glyph and keeps it for later.
    Get(found, emPixels, false);
    if (style.Outline) Get(found, emPixels, true);
  }
}

}  // namespace engine
