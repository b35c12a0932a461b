// Text on a node.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/design_space.h"
#include "engine/fonts.h"
#include "engine/glyph_atlas.h"
#include "engine/text_layout.h"
#include "engine/text_style.h"

namespace engine {

// Text at a node. Depending on `Align`, the node is at the centre of the text, or at its left or right end.
// Vertically, the text is centred on the node.
// In templates: "label": { "text": "Dialog_QuitDialog_Title", "style": "Title on red", "width": 5 }
// where "text" is the key of a translated text, or the text itself.
class Label : public Component {
 public:
  engine::Color Color = TextStyle().Color;  // of the letters; its alpha also applies to the outline
  float Percent = 100;                      // size in percent of the style's size
  float Width = 0;                          // maximum width in the node's units; 0 for no limit
  int Lines = 1;                            // maximum number of lines; 0 for no limit
  float MinScale = 0.7f;                    // smallest factor by which text is shrunk to fit
  float Spacing = 0;                        // between letters, in hundredths of an em
  engine::Align Align = engine::Align::Center;
  bool FromTop = false;    // the node is at the first line, not in the middle of all lines
  bool LastLines = false;  // if there are too many lines, shows the last ones

  // Shows text that may contain markup. For names and messages from other players, use SetPlain.
  void SetText(std::string text);
  // Shows the text of this key, in the current language.
  void SetTerm(std::string key);
  // Shows text such as a name or message from another player. Markup in it is shown as ordinary text. If the
  // text is too long for the label, it is cut off.
  void SetPlain(std::string text);
  // Sets the style, and `Color` to the colour of the style.
  void SetStyle(const TextStyle& style);
  // The current text, including its markup.
  const std::string& Text() const;

  // Layout of the text: number of visible lines, width of the longest one in the node's units, and positions
  // of the letters in em (see EmSize).
  int LineCount() const { return int(Layout().Lines.size()); }
  float TextWidth() const { return Layout().Width * EmSize(); }
  const TextLayout& Layout() const { return LayOutFor(DesignSpace::Of(Host())); }
  // Returns the position at which the next letter would begin, at half the height of the capital letters.
  Vec2 EndPosition() const;
  // Returns how far along the text the centre of a letter is, from 0 (left end) to 1 (right end).
  float RelativeLetterPosition(size_t letter) const;
  float EmSize() const { return EmSize(DesignSpace::Of(Host())); }

  // Poses move single letters away from their normal positions, for animations. There is one pose per letter,
  // including spaces. The list is empty if no letter is moved, and a new text clears it.
  struct Pose {
    Vec2 Offset{0, 0};  // in the node's units
    float Scale = 1;    // around the centre of the letter
    float Angle = 0;
  };
  std::vector<Pose> Poses;

  void Describe(Fields& fields) override;
  void OnDraw(Painter& painter) override;

 private:
  enum class Kind : uint8_t { Markup, Term, Plain };
  struct Pen;
  void Set(Kind kind, std::string text);
  void ReadLetters() const;
  Typeface FaceForSpace(size_t index) const;
  float EmSize(const DesignScale& design) const { return _style.Size * design.TextScale * Percent / 100; }
  const TextLayout& LayOutFor(const DesignScale& design) const;
  int ChooseGlyphSize(float emPixels);
  void FitToPixels(Pen& pen);
  void DrawPass(Painter& painter, const Pen& pen, bool outline, float shadowOffset);
  VertexColor ColorOf(size_t letter, bool outline) const;
  void AddLetter(std::vector<Vertex>& vertices, const Pen& pen, size_t letter, const GlyphAtlas::Glyph& glyph,
                 float stretch, float shadowOffset, VertexColor color) const;

  Kind _kind = Kind::Markup;
  std::string _text;
  TextStyle _style;

  // Cached letters and layout, and the values that they were computed from.
  mutable std::vector<Letter> _letters;
  mutable std::vector<Fonts::GlyphInfo> _glyphs;  // glyph of each letter
  mutable TextLayout _layout;
  mutable TextBox _box;
  mutable bool _hasLetters = false, _hasLayout = false;
  mutable uint32_t _language = 0;

  // Values from the last time the label was drawn: text size and glyph size in pixels, and position. Both
  // sizes are 0 until the label is drawn for the first time.
  float _emPixels = 0;
  int _glyphSize = 0;
  Vec2 _origin{0, 0};
};

}  // namespace engine
