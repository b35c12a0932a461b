// The typefaces of the game: which one shows a letter, how wide it is, and what it looks like.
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
  // For what is drawn as a whole (whole_letters.h), in the order of Script.
  Arabic,
  Hebrew,
  Devanagari,
  Thai,
  Emoji,
  Invisible
};

// Reads assets/fonts. Each letter comes from the first typeface that has it: Dosis, Lato, then Motoya before
// WenQuanYi, and the other way round while the language is Chinese, so that words keep one typeface; Noto has
// young signs of currencies.
// Wholes (whole_letters.h) have a typeface for each script.
class Fonts {
 public:
  static Fonts& Instance();
  ~Fonts();

  struct Found {
    Typeface Face;
    char32_t Code;   // what is drawn: another letter where no typeface has this one
    float Advance;   // in em
    bool ExtraBold;  // as asked for
  };
  // `around` shows the letters on both its sides: a blank belongs to their typeface.
  const Found& Find(char32_t letter, bool extraBold, Typeface around = Typeface::DosisBold);
  // What is added between two letters of one typeface, in em.
  float Kerning(Typeface face, char32_t left, char32_t right);

  struct Shape {
    Image Pixels;  // white, but emoji have their own colours
    int Left = 0;  // from the pen to the left edge
    int Top = 0;   // from the baseline up to the upper edge
  };
  // Draws a letter at that em height, grown all round by a part of it.
  Shape Draw(const Found& letter, int emPixels, float growEm);

 private:
  struct Face;
  Fonts();
  Face& Get(Typeface face);
  Found Look(char32_t letter, bool extraBold, Typeface first, bool chinese);
  Found LookForWhole(char32_t letter, bool extraBold);

  std::unique_ptr<Face> _faces[int(Typeface::Invisible)];
  std::unordered_map<uint64_t, Found> _found;
  std::unordered_map<uint64_t, float> _kerning;
};

// Grows a white shape all round by a number of pixels, fractions included.
Image Grow(const Image& shape, float radius);
// A smaller copy: each pixel is the average of what it covers.
Image Shrink(const Image& picture, int width, int height);

}  // namespace engine
