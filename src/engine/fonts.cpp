#include "engine/fonts.h"

#include <SDL_ttf.h>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/pixel_size.h"
#include "engine/text_clusters.h"
#include "engine/text_layout.h"
#include "engine/texts.h"
#include "engine/utf8.h"

namespace engine {
namespace {

// Font size at which widths are measured, so that they don't depend on the size on the screen.
constexpr int MeasuringFontSize = 400;
// Returns how much thicker a letter must be drawn, in em, to match Dosis. The other typefaces have only one
// weight: Lato is as bold as Dosis ExtraBold, the Japanese and Chinese ones have thin strokes, and the rest
// is in between.
float ExtraWeight(const Fonts::GlyphInfo& letter) {
  if (letter.Face <= Typeface::Lato || letter.Face == Typeface::Emoji) return 0;
  if (letter.Face >= Typeface::Noto) return letter.ExtraBold ? 0.015f : 0;
  return letter.ExtraBold ? 0.03f : 0.015f;
}

// Returns a factor for `ExtraWeight`, from 0.3 to 1. It is low for letters with many strokes, such as Chinese
// characters, because the gaps between the strokes would close up.
float ExtraWeightFactor(const Image& letter, int emPixels) {
  float ink = 0;
  for (size_t i = 3; i < letter.Pixels.size(); i += 4) ink += letter.Pixels[i];
  ink /= 255 * float(emPixels) * float(emPixels);
  return std::clamp((0.43f - ink) / 0.14f, 0.3f, 1.0f);
}

constexpr char32_t Placeholder = 0x25A1;

// Files of the typefaces, in the order of `Typeface`. SDL_ttf detects neither the script of a text nor its
// direction, so typefaces for a single script name both.
constexpr struct {
  const char* Name;
  const char* Script = nullptr;
  TTF_Direction Direction = TTF_DIRECTION_LTR;
} fontFiles[] = {{"Dosis-ExtraBold.otf"},
                 {"Dosis-Bold.otf"},
                 {"Lato-Black.ttf"},
                 {"MTLmr3m.ttf"},
                 {"wqy-microhei.ttc"},
                 {"NotoSans-Bold.ttf"},
                 {"NotoSansArabic-Bold.ttf", "Arab", TTF_DIRECTION_RTL},
                 {"NotoSansHebrew-Bold.ttf", "Hebr", TTF_DIRECTION_RTL},
                 {"NotoSansDevanagari-Bold.ttf", "Deva"},
                 {"NotoSansThai-Bold.ttf", "Thai"},
                 {"NotoColorEmoji.ttf"}};

// `Typeface` lists the typefaces of the scripts in the same order as `Script`.
static_assert(int(Typeface::Emoji) - int(Typeface::Arabic) == int(Script::Emoji));
Typeface TypefaceOf(Script script) { return Typeface(int(Typeface::Arabic) + int(script)); }

// The emoji typeface has only one size, so its glyphs are scaled to the size of the text. One em equals
// this many pixels of the original glyph.
constexpr int EmojiPixelsPerEm = 116;

using Font = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;

Font OpenFont(Typeface face) {
  const auto& file = fontFiles[int(face)];
  const std::string path = (AssetsFolder() / "fonts" / file.Name).string();
  Font font(TTF_OpenFont(path.c_str(), MeasuringFontSize), TTF_CloseFont);
  if (!font) return font;
  TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
  if (file.Script) {
    TTF_SetFontScriptName(font.get(), file.Script);
    TTF_SetFontDirection(font.get(), file.Direction);
  }
  return font;
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface Render(TTF_Font* font, char32_t letter) {
  constexpr SDL_Color white{255, 255, 255, 255};
  return {letter < FirstClusterCode
              ? TTF_RenderGlyph32_Blended(font, letter, white)
              : TTF_RenderUTF8_Blended(font, GetTextCluster(letter).Text.c_str(), white),
          SDL_FreeSurface};
}

// Converts a letter drawn by SDL_ttf (ARGB) to an image, whose colours are premultiplied. `colored`: keeps
// the colours; otherwise the letter becomes white.
Image ToImage(const SDL_Surface& drawn, bool colored) {
  Image image(drawn.w, drawn.h);
  for (int y = 0; y < drawn.h; ++y) {
    const auto* row =
        reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(drawn.pixels) + y * drawn.pitch);
    for (int x = 0; x < drawn.w; ++x) {
      const uint32_t argb = row[x], alpha = argb >> 24;
      uint8_t* pixel = image.At(x, y);
      std::fill_n(pixel, 4, uint8_t(alpha));
      if (!colored) continue;
      for (int channel = 0; channel < 3; ++channel)
        pixel[channel] = uint8_t((argb >> (16 - 8 * channel) & 255) * alpha / 255);
    }
  }
  return image;
}

// Returns the smallest area that contains all visible pixels of a white letter; empty if there are none.
PixelRect VisibleArea(const Image& letter) {
  int left = letter.Width, right = 0, top = letter.Height, bottom = 0;
  for (int y = 0; y < letter.Height; ++y)
    for (int x = 0; x < letter.Width; ++x) {
      const uint8_t alpha = *letter.At(x, y);  // the same as red, because the letter is white
      if (alpha == 0) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      bottom = y + 1;
    }
  return right == 0 ? PixelRect{} : PixelRect{left, top, right - left, bottom - top};
}

// Cuts off the empty space around a letter, but leaves a margin of one pixel, which keeps the edge smooth.
Fonts::GlyphImage Trimmed(const Fonts::GlyphImage& shape) {
  const Image& drawn = shape.Pixels;
  const PixelRect area = VisibleArea(drawn);
  if (area.Width == 0) return {};
  const int left = std::max(area.X - 1, 0), right = std::min(area.X + area.Width + 1, drawn.Width);
  const int top = std::max(area.Y - 1, 0), bottom = std::min(area.Y + area.Height + 1, drawn.Height);
  Image kept(right - left, bottom - top);
  for (int y = top; y < bottom; ++y) std::copy_n(drawn.At(left, y), kept.Width * 4, kept.At(0, y - top));
  return {std::move(kept), shape.Left + left, shape.Top - top};
}

// Draws an emoji, vertically centred relative to the capital letters.
Fonts::GlyphImage DrawEmoji(TTF_Font* font, char32_t letter, int emPixels) {
  const Surface drawn = Render(font, letter);
  if (!drawn) return {};
  const auto scaled = [&](int length) { return std::max(1, length * emPixels / EmojiPixelsPerEm); };
  const int height = scaled(drawn->h);
  return {ToImage(*drawn, true).Resized(scaled(drawn->w), height), 0,
          int(std::lround(HalfCapitalHeight * float(emPixels) + float(height) / 2))};
}

// Draws a letter or text cluster that isn't an emoji, without making it thicker.
Fonts::GlyphImage DrawShape(TTF_Font* font, char32_t letter) {
  int minX = 0, maxY = 0;  // stay 0 for text clusters, which have no such metrics
  if (letter < FirstClusterCode) TTF_GlyphMetrics32(font, letter, &minX, nullptr, nullptr, &maxY, nullptr);
  const Surface drawn = Render(font, letter);
  if (!drawn) return {};
  // The picture begins at the pen position and the ascent of the font, or further out if the letter does.
  return Trimmed({ToImage(*drawn, false), std::min(minX, 0), std::max(maxY, TTF_FontAscent(font))});
}

// Returns a letter's distance to the next one, in em.
float MeasureAdvance(TTF_Font* font, char32_t letter) {
  int advance = 0;
  TTF_GlyphMetrics32(font, letter, nullptr, nullptr, nullptr, nullptr, &advance);
  return float(advance) / MeasuringFontSize;
}

// Returns alpha offsets for the square of pixels around a pixel P of a shape, row by row. Each of them gets
// at least the alpha of P plus its own offset. The offset is 0 at the distance `radius` from P and −255 one
// pixel further out, so that the edge stays sharp. `reach`: distance from P to the sides of the square.
std::vector<int16_t> AlphaOffsets(float radius, int reach) {
  std::vector<int16_t> offsets;
  for (int dy = -reach; dy <= reach; ++dy)
    for (int dx = -reach; dx <= reach; ++dx)
      offsets.push_back(int16_t(255 * (radius - std::hypot(float(dx), float(dy)))));
  return offsets;
}

// Whether all four neighbours of a pixel are opaque.
bool IsInsideShape(const Image& shape, int x, int y) {
  if (x == 0 || y == 0 || x == shape.Width - 1 || y == shape.Height - 1) return false;
  const auto isOpaque = [&](int atX, int atY) { return *shape.At(atX, atY) == 255; };
  return isOpaque(x - 1, y) && isOpaque(x + 1, y) && isOpaque(x, y - 1) && isOpaque(x, y + 1);
}

// Makes a white shape thicker on all sides. `radius`: in pixels, below 127; may be a fraction.
Image Embolden(const Image& shape, float radius) {
  const int reach = int(std::ceil(radius)), side = 2 * reach + 1;
  const std::vector<int16_t> alphaOffsets = AlphaOffsets(radius, reach);
  Image result(shape.Width + 2 * reach, shape.Height + 2 * reach);
  // Alpha of each pixel in the result. The other channels are filled in at the end.
  std::vector<int16_t> alphas(size_t(result.Width) * size_t(result.Height));
  for (int y = 0; y < shape.Height; ++y) {
    for (int x = 0; x < shape.Width; ++x) {
      const int16_t own = *shape.At(x, y);
      if (!own) continue;
      // The square of pixels around this one in the result, beginning with its first row.
      int16_t* row = &alphas[size_t(y) * size_t(result.Width) + size_t(x)];
      int16_t& centre = row[reach * result.Width + reach];
      centre = std::max(centre, own);
      // Only pixels at the edge of the shape can make pixels outside it brighter.
      if (IsInsideShape(shape, x, y)) continue;
      const int16_t* const end = alphaOffsets.data() + alphaOffsets.size();
      for (const int16_t* rowOffsets = alphaOffsets.data(); rowOffsets != end; rowOffsets += side) {
        for (int dx = 0; dx < side; ++dx) row[dx] = std::max(row[dx], int16_t(own + rowOffsets[dx]));
        row += result.Width;
      }
    }
  }
  for (size_t i = 0; i < alphas.size(); ++i)
    std::fill_n(&result.Pixels[i * 4], 4, uint8_t(std::min<int>(alphas[i], 255)));
  return result;
}

// Whether spaces between letters of this typeface (Lato, Motoya, WenQuanYi or Noto) come from it as well. All
// other spaces come from Dosis.
bool HasOwnSpaces(Typeface face) { return face > Typeface::DosisBold && face < Typeface::Arabic; }

// Packs everything that `Find` depends on into one number, as a key for its results.
uint64_t GlyphKey(char32_t letter, bool extraBold, Typeface preferred, bool isChinese) {
  return uint64_t(preferred) << 40 | uint64_t{letter} << 2 | uint64_t(extraBold) << 1 | uint64_t(isChinese);
}

}  // namespace

struct Fonts::Face {
  explicit Face(Typeface face) : Measuring(OpenFont(face)), Drawing(OpenFont(face)) {
    if (!Measuring || !Drawing)
      ReportFailure("Fonts", std::string(fontFiles[int(face)].Name) + ": " + TTF_GetError());
  }
  bool Has(char32_t letter) const { return Measuring && TTF_GlyphIsProvided32(Measuring.get(), letter); }
  void SetDrawingSize(int emPixels) {
    if (emPixels == DrawingSize) return;
    TTF_SetFontSize(Drawing.get(), emPixels);
    DrawingSize = emPixels;
  }

  Font Measuring, Drawing;
  int DrawingSize = MeasuringFontSize;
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

Fonts::Face& Fonts::GetFace(Typeface face) {
  auto& found = _faces[int(face)];
  if (!found) found = std::make_unique<Face>(face);
  return *found;
}

const Fonts::GlyphInfo& Fonts::Find(char32_t letter, bool extraBold, Typeface neighbourFace) {
  const bool isChinese = Language().starts_with("zh");
  Typeface preferred = extraBold ? Typeface::DosisExtraBold : Typeface::DosisBold;
  if (IsSpace(letter) && HasOwnSpaces(neighbourFace)) preferred = neighbourFace;
  const uint64_t key = GlyphKey(letter, extraBold, preferred, isChinese);
  if (auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;
  const GlyphInfo found = letter < FirstClusterCode ? FindGlyph(letter, extraBold, preferred, isChinese)
                                                    : FindClusterGlyph(letter, extraBold);
  return _glyphs.emplace(key, found).first->second;
}

Fonts::GlyphInfo Fonts::FindGlyph(char32_t letter, bool extraBold, Typeface preferred, bool isChinese) {
  GlyphInfo found{Typeface::Invisible, letter, 0, extraBold};
  if (IsInvisible(letter)) return found;
  const Typeface order[] = {preferred, Typeface::Lato, isChinese ? Typeface::WenQuanYi : Typeface::Motoya,
                            isChinese ? Typeface::Motoya : Typeface::WenQuanYi, Typeface::Noto};
  const auto has = [&](Typeface face) { return GetFace(face).Has(found.Code); };
  auto face = std::ranges::find_if(order, has);
  if (face == std::end(order)) {
    found.Code = Placeholder;
    face = std::ranges::find_if(order, has);
  }
  if (face == std::end(order)) return found;
  found.Face = *face;
  found.Advance = MeasureAdvance(GetFace(*face).Measuring.get(), found.Code);
  return found;
}

// Finds the typeface of a text cluster. If the typeface of its script lacks the characters, treats the
// cluster as an ordinary letter. This applies to plain stars, for example, which are in the same Unicode
// range as emoji.
Fonts::GlyphInfo Fonts::FindClusterGlyph(char32_t letter, bool extraBold) {
  const TextCluster& cluster = GetTextCluster(letter);
  const Typeface typeface = TypefaceOf(cluster.Script);
  const Face& face = GetFace(typeface);
  size_t at = 0;
  const char32_t first = NextCodePoint(cluster.Text, at);
  if (!face.Has(first)) return Find(first, extraBold);
  int width = 0;
  TTF_SizeUTF8(face.Measuring.get(), cluster.Text.c_str(), &width, nullptr);
  const int emPixels = typeface == Typeface::Emoji ? EmojiPixelsPerEm : MeasuringFontSize;
  return {typeface, letter, float(width) / float(emPixels), extraBold};
}

float Fonts::Kerning(Typeface face, char32_t left, char32_t right) {
  if (face >= Typeface::Arabic) return 0;
  const uint64_t key = uint64_t(face) << 48 | uint64_t{left} << 24 | right;  // a letter has 21 bits
  if (auto known = _kerning.find(key); known != _kerning.end()) return known->second;
  TTF_Font* font = GetFace(face).Measuring.get();
  const float kerning = float(TTF_GetFontKerningSizeGlyphs32(font, left, right)) / MeasuringFontSize;
  return _kerning.emplace(key, kerning).first->second;
}

Fonts::GlyphImage Fonts::Draw(const GlyphInfo& letter, int emPixels, float emboldenEm) {
  if (letter.Face == Typeface::Invisible || letter.Code == ' ') return {};
  Face& face = GetFace(letter.Face);
  TTF_Font* font = face.Drawing.get();
  if (!font) return {};
  if (letter.Face == Typeface::Emoji) return DrawEmoji(font, letter.Code, emPixels);
  face.SetDrawingSize(emPixels);
  GlyphImage shape = DrawShape(font, letter.Code);
  if (!shape.Pixels.Width) return shape;
  const float extraEm = ExtraWeight(letter) * ExtraWeightFactor(shape.Pixels, emPixels);
  const float radius = (emboldenEm + extraEm) * float(emPixels);
  if (radius <= 0) return shape;
  const int margin = int(std::ceil(radius));  // added by Embolden on all sides
  return {Embolden(shape.Pixels, radius), shape.Left - margin, shape.Top + margin};
}

}  // namespace engine
