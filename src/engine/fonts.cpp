#include "engine/fonts.h"

#include <SDL_ttf.h>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/texts.h"

namespace engine {
namespace {

// Widths are read at this size, so that they don't depend on the size on the screen.
constexpr int MeasureSize = 400;
// The typefaces that stand in for Dosis have thinner strokes and only one weight.
float Growth(const Fonts::Found& letter) {
  if (letter.Face <= Typeface::DosisBold) return 0;
  return letter.ExtraBold ? 0.03f : 0.015f;
}
constexpr char32_t Placeholder = 0x25A1;

constexpr const char* Files[] = {"Dosis-ExtraBold.otf", "Dosis-Bold.otf", "Comfortaa-Bold.ttf", "MTLmr3m.ttf",
                                 "wqy-microhei.ttc"};

using Font = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;

Font OpenFont(Typeface face) {
  const std::string path = (AssetsFolder() / "fonts" / Files[int(face)]).string();
  Font font(TTF_OpenFont(path.c_str(), MeasureSize), TTF_CloseFont);
  if (font) TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
  return font;
}

// Marks that change the letter before them, joiners and the like: they take no room.
bool TakesNoRoom(char32_t c) {
  return c < 0x20 || (c >= 0x300 && c < 0x370) || (c >= 0x200B && c < 0x2010) ||
         (c >= 0x2060 && c < 0x2070) || (c >= 0xFE00 && c < 0xFE10) || c == 0xFEFF ||
         (c >= 0x1F3FB && c < 0x1F400) || c >= 0xE0000;
}

}  // namespace

struct Fonts::Face {
  explicit Face(Typeface face) : Measuring(OpenFont(face)), Drawing(OpenFont(face)) {
    if (!Measuring || !Drawing) ReportFailure("Fonts", std::string(Files[int(face)]) + ": " + TTF_GetError());
  }
  bool Has(char32_t letter) const { return Measuring && TTF_GlyphIsProvided32(Measuring.get(), letter); }

  Font Measuring, Drawing;
  int Size = MeasureSize;
};

Fonts& Fonts::Instance() {
  static Fonts fonts;
  return fonts;
}

Fonts::Fonts() { TTF_Init(); }

Fonts::~Fonts() {
  for (auto& face : _faces) face.reset();
  TTF_Quit();
}

Fonts::Face& Fonts::Get(Typeface face) {
  auto& found = _faces[int(face)];
  if (!found) found = std::make_unique<Face>(face);
  return *found;
}

const Fonts::Found& Fonts::Find(char32_t letter, bool extraBold) {
  const bool chinese = Language().starts_with("zh");
  const uint64_t key = uint64_t{letter} << 2 | uint64_t(extraBold) << 1 | uint64_t(chinese);
  if (auto known = _found.find(key); known != _found.end()) return known->second;

  Found found{Typeface::Invisible, letter, 0, extraBold};
  const Typeface order[] = {extraBold ? Typeface::DosisExtraBold : Typeface::DosisBold, Typeface::Comfortaa,
                            chinese ? Typeface::WenQuanYi : Typeface::Motoya,
                            chinese ? Typeface::Motoya : Typeface::WenQuanYi};
  const auto has = [&](Typeface face) { return Get(face).Has(found.Code); };
  if (!TakesNoRoom(letter)) {
    auto face = std::find_if(std::begin(order), std::end(order), has);
    if (face == std::end(order)) {
      found.Code = Placeholder;
      face = std::find_if(std::begin(order), std::end(order), has);
    }
    if (face != std::end(order)) found.Face = *face;
  }
  if (found.Face != Typeface::Invisible) {
    int advance = 0;
    TTF_GlyphMetrics32(Get(found.Face).Measuring.get(), found.Code, nullptr, nullptr, nullptr, nullptr,
                       &advance);
    found.Advance = float(advance) / MeasureSize;
  }
  return _found.emplace(key, found).first->second;
}

float Fonts::Kerning(Typeface face, char32_t left, char32_t right) {
  if (face == Typeface::Invisible) return 0;
  const uint64_t key = uint64_t(face) << 48 | uint64_t{left} << 24 | right;
  if (auto known = _kerning.find(key); known != _kerning.end()) return known->second;
  TTF_Font* font = Get(face).Measuring.get();
  const float kerning = float(TTF_GetFontKerningSizeGlyphs32(font, left, right)) / MeasureSize;
  return _kerning.emplace(key, kerning).first->second;
}

Fonts::Shape Fonts::Draw(const Found& letter, int emPixels, float growEm) {
  if (letter.Face == Typeface::Invisible || letter.Code == ' ') return {};
  Face& face = Get(letter.Face);
  TTF_Font* font = face.Drawing.get();
  if (!font) return {};
  if (face.Size != emPixels) TTF_SetFontSize(font, face.Size = emPixels);

  int minX = 0, maxY = 0;
  TTF_GlyphMetrics32(font, letter.Code, &minX, nullptr, nullptr, &maxY, nullptr);
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> drawn(
      TTF_RenderGlyph32_Blended(font, letter.Code, {255, 255, 255, 255}), SDL_FreeSurface);
  if (!drawn) return {};
  Shape shape{Image(drawn->w, drawn->h), std::min(minX, 0), std::max(maxY, TTF_FontAscent(font))};
  for (int y = 0; y < drawn->h; ++y) {
    const uint32_t* row =
        reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(drawn->pixels) + y * drawn->pitch);
    for (int x = 0; x < drawn->w; ++x) std::fill_n(shape.Pixels.At(x, y), 4, uint8_t(row[x] >> 24));
  }
  const float grow = (growEm + Growth(letter)) * float(emPixels);
  if (grow > 0) {
    shape.Pixels = Grow(shape.Pixels, grow);
    shape.Left -= int(std::ceil(grow));
    shape.Top += int(std::ceil(grow));
  }
  return shape;
}

Image Grow(const Image& shape, float radius) {
  const int reach = int(std::ceil(radius));
  Image grown(shape.Width + 2 * reach, shape.Height + 2 * reach);
  const auto alpha = [&](int x, int y) {
    return x < 0 || y < 0 || x >= shape.Width || y >= shape.Height ? 0 : *shape.At(x, y);
  };
  const auto raise = [&](int x, int y, int value) {
    uint8_t* pixel = grown.At(x, y);
    if (*pixel < value) std::fill_n(pixel, 4, uint8_t(value));
  };
  // How much further into a pixel the edge comes than into its neighbour at that distance. So the edge stays
  // as sharp as it was.
  std::vector<int> disc;
  for (int dy = -reach; dy <= reach; ++dy)
    for (int dx = -reach; dx <= reach; ++dx)
      disc.push_back(int(255 * (radius - std::hypot(float(dx), float(dy)))));

  for (int y = 0; y < shape.Height; ++y) {
    for (int x = 0; x < shape.Width; ++x) {
      const int own = alpha(x, y);
      if (!own) continue;
      raise(x + reach, y + reach, own);
      // Only the edge of the shape reaches anything new.
      if (std::min({alpha(x - 1, y), alpha(x + 1, y), alpha(x, y - 1), alpha(x, y + 1)}) == 255) continue;
      const int* part = disc.data();
      for (int dy = 0; dy <= 2 * reach; ++dy)
        for (int dx = 0; dx <= 2 * reach; ++dx) raise(x + dx, y + dy, std::min(own + *part++, 255));
    }
  }
  return grown;
}

}  // namespace engine
