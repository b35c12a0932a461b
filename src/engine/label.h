// Words and numbers on a node.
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

// The node lies in the middle of the capital letters (of all lines), or at the text's left or right end.
// In templates: "label": { "text": "Dialog_QuitDialog_Title", "style": "Title on red", "width": 5 }
// where "text" is a key of the texts, or else shown as it stands.
class Label : public Component {
 public:
  TextStyle Style;
  engine::Color Color = TextStyle().Color;  // of the letters; its alpha holds for the outline too
  float Percent = 100;                      // of the style's size
  float Width = 0;                          // in the node's units; 0 is no limit
  int Lines = 1;                            // the most lines; 0 is no limit
  float SmallestSize = 0.7f;                // what doesn't fit shrinks down to this
  float Spacing = 0;                        // between letters, in hundredths of an em
  engine::Align Align = engine::Align::Center;
  bool FromTop = false;    // the node stays at the first line, further ones come below
  bool LastLines = false;  // of too many lines the last ones are shown

  // Our own words, with markup.
  void SetText(std::string text);
  // The words of that key, in whatever language is chosen.
  void SetTerm(std::string key);
  // Names and messages of other people: shown as they are, but for what is too long for the label.
  void SetPlain(std::string text);
  void SetStyle(const TextStyle& style) { Style = style, Color = style.Color; }
  // What is shown, markup included.
  const std::string& Text() const;

  // How the text is laid out: lines that are shown, width of the longest in the node's units, places of the
  // letters (in em of EmSize).
  int LineCount() const { return int(Layout().Lines.size()); }
  float TextWidth() const { return Layout().Width * EmSize(); }
  const TextLayout& Layout() const { return LayOutFor(DesignSpace::Of(Host())); }
  // Where a further letter would stand: its left end, in the middle of the capital letters.
  Vec2 End() const;
  // How far along the text the middle of a letter lies: 0 is the left end, 1 the right one.
  float Along(size_t letter) const;
  float EmSize() const { return EmSize(DesignSpace::Of(Host())); }

  // Moves single letters, counted with blanks, out of their places; empty when all are at rest, as those of a
  // new text are.
  struct Pose {
    Vec2 Offset{0, 0};  // in the node's units
    float Scale = 1;    // about the middle of the letter
    float Angle = 0;
  };
  std::vector<Pose> Poses;

  void Describe(Fields& fields) override;
  void OnDraw(Painter& painter) override;

 private:
  enum class Kind : uint8_t { Markup, Term, Plain };
  struct Pen;
  void Set(Kind kind, std::string text);
  void Read() const;
  float EmSize(const DesignScale& design) const { return Style.Size * design.Type * Percent / 100; }
  const TextLayout& LayOutFor(const DesignScale& design) const;
  int ChooseRaster(float emPixels);
  void DrawPass(Painter& painter, const Pen& pen, bool outline, float drop);
  void AddLetter(std::vector<Vertex>& vertices, const Pen& pen, size_t i, const GlyphAtlas::Glyph& glyph,
                 float stretch, float drop, VertexColor color) const;

  Kind _kind = Kind::Markup;
  std::string _text;

  // What was made of the text, and what for.
  mutable std::vector<Letter> _letters;
  mutable std::vector<Fonts::Found> _shapes;  // of each letter
  mutable TextLayout _layout;
  mutable TextBox _box;
  mutable bool _read = false, _laidOut = false, _extraBold = false;
  mutable uint32_t _language = 0;

  // How it was drawn last: wanted size and drawn size in pixels (0: never yet), and where.
  float _emPixels = 0;
  int _raster = 0;
  Vec2 _origin{0, 0};
};

}  // namespace engine
