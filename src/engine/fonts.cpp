#include "engine/fonts.h"

#include <SDL_ttf.h>

#include "engine/assets.h"
#include "engine/guard.h"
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

constexpr const char* FileNames[] = {"Dosis-ExtraBold.otf",
                                     "Dosis-Bold.otf",
                                     "Lato-Black.ttf",
                                     "MTLmr3m.ttf",
                                     "wqy-microhei.ttc",
                                     "NotoSans-Bold.ttf",
                                     "NotoSansArabic-Bold.ttf",
                                     "NotoSansHebrew-Bold.ttf",
                                     "NotoSansDevanagari-Bold.ttf",
                                     "NotoSansThai-Bold.ttf",
                                     "NotoColorEmoji.ttf"};
// The emoji typeface has only one size, so its glyphs are scaled down to the size of the text. One em equals
// this many pixels of the original glyph.
constexpr int EmojiPixelsPerEm = 116;

using Font = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;

Font OpenFont(Typeface face) {
  const std::string path = (AssetsFolder() / "fonts" / FileNames[int(face)]).string();
  Font font(TTF_OpenFont(path.c_str(), MeasuringFontSize), TTF_CloseFont);
  if (font) TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
  // Sets the script and its direction, because SDL_ttf doesn't detect them.
  constexpr const char* scripts[] = {"Arab", "Hebr", "Deva", "Thai"};
  if (font && face >= Typeface::Arabic && face < Typeface::Emoji) {
    TTF_SetFontScriptName(font.get(), scripts[int(face) - int(Typeface::Arabic)]);
    TTF_SetFontDirection(font.get(), face <= Typeface::Hebrew ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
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

// Copies a drawn letter. `colored`: keeps its colours; otherwise the letter becomes white.
Image ToImage(const SDL_Surface& drawn, bool colored) {
  Image image(drawn.w, drawn.h);
  for (int y = 0; y < drawn.h; ++y) {
    const auto* row =
        reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(drawn.pixels) + y * drawn.pitch);
    for (int x = 0; x < drawn.w; ++x) {
      uint8_t* pixel = image.At(x, y);
      const uint32_t alpha = row[x] >> 24;
      std::fill_n(pixel, 4, uint8_t(alpha));
      for (int part = 0; colored && part < 3; ++part)
        pixel[part] = uint8_t((row[x] >> (16 - 8 * part) & 255) * alpha / 255);
    }
  }
  return image;
}

// Cuts off the empty space around a letter, but leaves a margin of one pixel, which keeps the edge smooth.
Fonts::GlyphImage Trimmed(const Fonts::GlyphImage& shape) {
  const Image& drawn = shape.Pixels;
  int left = drawn.Width, right = 0, top = drawn.Height, bottom = 0;
  for (int y = 0; y < drawn.Height; ++y)
    for (int x = 0; x < drawn.Width; ++x) {
      if (!*drawn.At(x, y)) continue;
      left = std::min(left, x), right = std::max(right, x + 1);
      top = std::min(top, y), bottom = y + 1;
    }
  if (right == 0) return {};
  left = std::max(left - 1, 0), right = std::min(right + 1, drawn.Width);
  top = std::max(top - 1, 0), bottom = std::min(bottom + 1, drawn.Height);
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
  return {Shrink(ToImage(*drawn, true), scaled(drawn->w), height), 0,
          int(std::lround(HalfCapitalHeight * float(emPixels) + float(height) / 2))};
}

}  // namespace

struct Fonts::Face {
  explicit Face(Typeface face) : Measuring(OpenFont(face)), Drawing(OpenFont(face)) {
    if (!Measuring || !Drawing)
      ReportFailure("Fonts", std::string(FileNames[int(face)]) + ": " + TTF_GetError());
  }
  bool Has(char32_t letter) const { return Measuring && TTF_GlyphIsProvided32(Measuring.get(), letter); }

  Font Measuring, Drawing;
  int Size = MeasuringFontSize;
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
  Typeface first = extraBold ? Typeface::DosisExtraBold : Typeface::DosisBold;
  if ((letter == ' ' || letter == 0xA0) && neighbourFace > Typeface::DosisBold &&
      neighbourFace < Typeface::Arabic)
    first = neighbourFace;
  const uint64_t key =
      uint64_t(first) << 40 | uint64_t{letter} << 2 | uint64_t(extraBold) << 1 | uint64_t(isChinese);
  if (auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;
  GlyphInfo found = letter < FirstClusterCode ? FindGlyph(letter, extraBold, first, isChinese)
                                              : FindClusterGlyph(letter, extraBold);
  return _glyphs.emplace(key, found).first->second;
}

Fonts::GlyphInfo Fonts::FindGlyph(char32_t letter, bool extraBold, Typeface first, bool isChinese) {
  GlyphInfo found{Typeface::Invisible, letter, 0, extraBold};
  if (IsInvisible(letter)) return found;
  const Typeface order[] = {first, Typeface::Lato, isChinese ? Typeface::WenQuanYi : Typeface::Motoya,
                            isChinese ? Typeface::Motoya : Typeface::WenQuanYi, Typeface::Noto};
  const auto has = [&](Typeface face) { return GetFace(face).Has(found.Code); };
  auto face = std::find_if(std::begin(order), std::end(order), has);
  if (face == std::end(order)) {
    found.Code = Placeholder;
    face = std::find_if(std::begin(order), std::end(order), has);
  }
  if (face == std::end(order)) return found;
  found.Face = *face;
  int advance = 0;
  TTF_GlyphMetrics32(GetFace(found.Face).Measuring.get(), found.Code, nullptr, nullptr, nullptr, nullptr,
                     &advance);
  found.Advance = float(advance) / MeasuringFontSize;
  return found;
}

// Finds the typeface of a text cluster. If the typeface of its script lacks the characters, treats the
// cluster as an ordinary letter. This applies to plain stars, for example, which are in the same Unicode
// range as emoji.
Fonts::GlyphInfo Fonts::FindClusterGlyph(char32_t letter, bool extraBold) {
  const TextCluster& whole = GetTextCluster(letter);
  const Typeface typeface = Typeface(int(Typeface::Arabic) + int(whole.Script));
  const Face& face = GetFace(typeface);
  size_t at = 0;
  const char32_t first = NextCodePoint(whole.Text, at);
  if (!face.Has(first)) return Find(first, extraBold);
  int width = 0;
  TTF_SizeUTF8(face.Measuring.get(), whole.Text.c_str(), &width, nullptr);
  const int em = typeface == Typeface::Emoji ? EmojiPixelsPerEm : MeasuringFontSize;
  return {typeface, letter, float(width) / float(em), extraBold};
}

float Fonts::Kerning(Typeface face, char32_t left, char32_t right) {
  if (face >= Typeface::Arabic) return 0;
  const uint64_t key = uint64_t(face) << 48 | uint64_t{left} << 24 | right;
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
  if (face.Size != emPixels) TTF_SetFontSize(font, face.Size = emPixels);

  int minX = 0, maxY = 0;
  if (letter.Code < FirstClusterCode)
    TTF_GlyphMetrics32(font, letter.Code, &minX, nullptr, nullptr, &maxY, nullptr);
  const Surface drawn = Render(font, letter.Code);
  if (!drawn) return {};
  GlyphImage shape =
      Trimmed({ToImage(*drawn, false), std::min(minX, 0), std::max(maxY, TTF_FontAscent(font))});
  if (!shape.Pixels.Width) return shape;
  const float grow =
      (emboldenEm + ExtraWeight(letter) * ExtraWeightFactor(shape.Pixels, emPixels)) * float(emPixels);
  if (grow > 0) {
    shape.Pixels = Embolden(shape.Pixels, grow);
    shape.Left -= int(std::ceil(grow));
    shape.Top += int(std::ceil(grow));
  }
  return shape;
}

Image Embolden(const Image& shape, float radius) {
  const int reach = int(std::ceil(radius)), side = 2 * reach + 1;
  Image result(shape.Width + 2 * reach, shape.Height + 2 * reach);
  const auto alpha = [&](int x, int y) {
    return x < 0 || y < 0 || x >= shape.Width || y >= shape.Height ? 0 : *shape.At(x, y);
  };
  // Alpha offsets for the pixels around a pixel P of the shape. Each surrounding pixel gets at least the
  // alpha of P plus its own offset. The offset is 0 at the distance `radius` from P and −255 one pixel
  // further out, so that the edge stays sharp.
  std::vector<int16_t> disc;
  for (int dy = -reach; dy <= reach; ++dy)
    for (int dx = -reach; dx <= reach; ++dx)
      disc.push_back(int16_t(255 * (radius - std::hypot(float(dx), float(dy)))));

  // Alpha of each pixel in the result. The other channels are filled in at the end.
  std::vector<int16_t> reached(size_t(result.Width) * size_t(result.Height));
  for (int y = 0; y < shape.Height; ++y) {
    for (int x = 0; x < shape.Width; ++x) {
      const int16_t own = alpha(x, y);
      if (!own) continue;
      int16_t* row = &reached[size_t(y) * size_t(result.Width) + size_t(x)];
      int16_t& middle = row[reach * result.Width + reach];
      middle = std::max(middle, own);
      // Skips pixels inside the shape: only those at its edge can make pixels outside it brighter.
      if (std::min({alpha(x - 1, y), alpha(x + 1, y), alpha(x, y - 1), alpha(x, y + 1)}) == 255) continue;
      for (const int16_t* part = disc.data(); part != disc.data() + disc.size(); part += side) {
        for (int dx = 0; dx < side; ++dx) row[dx] = std::max(row[dx], int16_t(own + part[dx]));
        row += result.Width;
      }
    }
  }
  for (size_t i = 0; i < reached.size(); ++i)
    std::fill_n(&result.Pixels[i * 4], 4, uint8_t(std::min<int>(reached[i], 255)));
  return result;
}

Image Shrink(const Image& picture, int width, int height) {
  if (width >= picture.Width || height >= picture.Height) return picture;
  Image small(width, height);
  const float stepX = float(picture.Width) / float(width), stepY = float(picture.Height) / float(height);
  // Returns the fraction of a pixel that lies between two positions.
  const auto coverage = [](int pixel, float from, float to) {
    return std::min(to, float(pixel + 1)) - std::max(from, float(pixel));
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const float left = float(x) * stepX, top = float(y) * stepY;
      const float right = std::min(left + stepX, float(picture.Width));
      const float bottom = std::min(top + stepY, float(picture.Height));
      float sum[4] = {};
      for (int fromY = int(top); float(fromY) < bottom; ++fromY)
        for (int fromX = int(left); float(fromX) < right; ++fromX)
          for (int part = 0; part < 4; ++part)
            sum[part] += coverage(fromX, left, right) * coverage(fromY, top, bottom) *
                         float(picture.At(fromX, fromY)[part]);
      for (int part = 0; part < 4; ++part)
        small.At(x, y)[part] = uint8_t(std::clamp(sum[part] / (stepX * stepY) + 0.5f, 0.0f, 255.0f));
    }
  return small;
}

}  // namespace engine
