// Typefaces of the game. Finds the typeface for a letter, measures the letter, and draws it.
#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>

#include "engine/image.h"

namespace engine {

enum class Typeface : uint8_t {
  DosisExtraBold,
  DosisBold,
  Lato,
  Motoya,
  WenQuanYi,
  Noto,
  // One typeface for each value of Script (text_clusters.h), in the same order.
  Arabic,
  Hebrew,
  Devanagari,
  Thai,
  Emoji,
  Invisible  // for characters that aren't drawn
};

// Whether this is a space or a no-break space.
inline bool IsSpace(char32_t letter) { return letter == ' ' || letter == 0xA0; }

// Draws letters with the typefaces in assets/fonts. A letter comes from the first typeface that has it:
// Dosis, Lato, Motoya, WenQuanYi, Noto (for new currency signs). If the language is Chinese, WenQuanYi comes
// before Motoya, so that words aren't drawn in two typefaces. Emoji, Arabic, Hebrew, Devanagari and Thai have
// typefaces of their own.
class Fonts {
 public:
  static Fonts& Instance();
  ~Fonts();

  struct GlyphInfo {
    Typeface Face;
    char32_t Code;   // the letter to draw; a placeholder if no typeface has the requested one
    float Advance;   // in em
    bool ExtraBold;  // whether it was requested in extra bold
  };
  // Finds the glyph of a letter or space. `neighbourFace`: preferred typeface for a space, usually that of
  // the letters around it; not used for letters.
  const GlyphInfo& Find(char32_t letter, bool extraBold, Typeface neighbourFace = Typeface::DosisBold);
  // Returns the distance to add between two letters of one typeface, in em.
  float Kerning(Typeface face, char32_t left, char32_t right);

  struct GlyphImage {
    Image Pixels;  // white, but emoji have their own colours
    int Left = 0;  // from the pen position to the left edge
    int Top = 0;   // from the baseline up to the upper edge
  };
  // Draws a letter. `emPixels`: font size in pixels; `emboldenEm`: how much thicker the shape gets on all
  // sides, in em.
  GlyphImage Draw(const GlyphInfo& letter, int emPixels, float emboldenEm);

 private:
  struct Face;
  Fonts();
  Face& GetFace(Typeface face);
  GlyphInfo FindGlyph(char32_t letter, bool extraBold, Typeface preferred, bool isChinese);
  GlyphInfo FindClusterGlyph(char32_t letter, bool extraBold);

  std::unique_ptr<Face> _faces[int(Typeface::Invisible)];
  std::unordered_map<uint64_t, GlyphInfo> _glyphs;  // results of `Find`
  std::unordered_map<uint64_t, float> _kerning;
};

}  // namespace engine
