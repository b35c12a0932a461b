#include "engine/label.h"

#include "engine/fields.h"
#include "engine/painter.h"
#include "engine/texts.h"
#include "engine/utf8.h"

namespace engine {
namespace {

const Register<Label> registered{"label"};

constexpr int MinGlyphSize = 8, MaxGlyphSize = 250;

// A label's text in a template: either the key of a translated text or the text itself. Anything with an
// underscore and without spaces counts as a key, and is invalid if there is no such key.
struct TextOrKey {
  std::string Text;
};
bool ReadField(const Value& value, TextOrKey& field) {
  field.Text = value.AsString();
  const bool looksLikeKey =
      field.Text.find('_') != std::string::npos && field.Text.find(' ') == std::string::npos;
  return value.IsString() && (!looksLikeKey || HasTerm(field.Text));
}

// Returns how far the text extends from its origin along each axis, in em, plus a margin of one em.
Vec2 ExtentOf(const TextLayout& layout, Align align, bool fromTop) {
  const float height = float(layout.Lines.size()) * LineHeight * layout.Size;
  return Vec2(align == Align::Center ? layout.Width / 2 : layout.Width, fromTop ? height : height / 2) + 1.0f;
}

// Returns the transform for a letter that an animation moves. The new origin is the centre of the letter,
// around which it is scaled and rotated. `transform`: that of the whole text; `unit`: length of one unit of
// the node.
Transform2D ApplyPose(const Label::Pose& pose, const Transform2D& transform, Vec2 centre, float unit) {
  const Vec2 moved = centre + Vec2(pose.Offset.x, -pose.Offset.y) * unit;
  const float sin = std::sin(pose.Angle * DegreesToRadians), cos = std::cos(pose.Angle * DegreesToRadians);
  return {(transform.X * cos - transform.Y * sin) * pose.Scale,
          (transform.X * sin + transform.Y * cos) * pose.Scale,
          transform.Origin + (transform.X * moved.x + transform.Y * moved.y)};
}

}  // namespace

void Label::Describe(Fields& fields) {
  TextOrKey textOrKey{};
  fields("text", textOrKey);
  if (!textOrKey.Text.empty()) {
    const Kind kind = HasTerm(textOrKey.Text) ? Kind::Term : Kind::Markup;
    Set(kind, std::move(textOrKey.Text));
  }
  TextStyle style = _style;
  fields("style", style);
  if (style != _style) SetStyle(style);
  fields("color", Color);
  fields("percent", Percent);
  fields("width", Width);
  fields("lines", Lines);
  fields("smallest", MinScale);
  fields("spacing", Spacing);
  fields("align", Align);
  fields("fromTop", FromTop);
}

void Label::SetText(std::string text) { Set(Kind::Markup, std::move(text)); }
void Label::SetTerm(std::string key) { Set(Kind::Term, std::move(key)); }

void Label::SetPlain(std::string text) {
  // Cuts off extremely long text from other players. No label can show this many characters.
  constexpr int maxCodePoints = 2048;
  text.resize(TruncateText(text, maxCodePoints).size());
  Set(Kind::Plain, std::move(text));
}

void Label::Set(Kind kind, std::string text) {
  if (kind == _kind && text == _text) return;
  _kind = kind;
  _text = std::move(text);
  _hasLetters = false;
  Poses.clear();
}

void Label::SetStyle(const TextStyle& style) {
  if (style.ExtraBold != _style.ExtraBold) _hasLetters = false;  // extra bold letters are wider
  _style = style;
  Color = style.Color;
}

const std::string& Label::Text() const { return _kind == Kind::Term ? Term(_text) : _text; }

// Reads the markup, and finds the typeface and width of each letter.
void Label::ReadLetters() const {
  const std::string& text = Text();
  _letters = _kind == Kind::Plain ? ReadPlain(text) : ReadMarkup(text);
  _glyphs.clear();
  Fonts& fonts = Fonts::Instance();
  for (size_t i = 0; i < _letters.size(); ++i) {
    Letter& letter = _letters[i];
    const Fonts::GlyphInfo& found = IsSpace(letter.Code)
                                        ? fonts.Find(letter.Code, _style.ExtraBold, FaceForSpace(i))
                                        : fonts.Find(letter.Code, _style.ExtraBold);
    if (i && _glyphs.back().Face == found.Face)
      letter.Kerning = fonts.Kerning(found.Face, _glyphs.back().Code, found.Code);
    letter.Advance = found.Advance;
    _glyphs.push_back(found);
  }
}

// Returns the typeface of a space: that of the letters around it, or Dosis if they differ, because some other
// typefaces have spaces as wide as a whole character. The glyphs before the space must be known.
Typeface Label::FaceForSpace(size_t index) const {
  if (index == 0 || index + 1 == _letters.size()) return Typeface::DosisBold;
  const Typeface before = _glyphs[index - 1].Face;
  const Typeface after = Fonts::Instance().Find(_letters[index + 1].Code, _style.ExtraBold).Face;
  return before == after ? before : Typeface::DosisBold;
}

const TextLayout& Label::LayOutFor(const DesignScale& design) const {
  if (!_hasLetters || _language != LanguageChangeCount()) {
    ReadLetters();
    _hasLetters = true;
    _hasLayout = false;
    _language = LanguageChangeCount();
  }
  const TextBox box{.Width = Width / EmSize(design),
                    .Lines = Lines,
                    .MinScale = MinScale,
                    .Spacing = Spacing / 100,
                    .Align = Align,
                    .FromTop = FromTop,
                    .LastLines = LastLines,
                    .CutsLongLines = _kind == Kind::Plain && !LastLines};
  if (_hasLayout && box == _box) return _layout;
  _layout = LayOut(_letters, box);
  _box = box;
  _hasLayout = true;
  return _layout;
}

Vec2 Label::EndPosition() const {
  const TextLayout& layout = Layout();
  if (layout.Lines.empty()) return {0, 0};
  const auto widthOf = [&](const Letter& letter) { return letter.Size * letter.Advance * layout.Size; };
  const TextLayout::Line& line = layout.Lines.back();
  Vec2 end{0, 0};
  if (line.End > line.Begin) {
    end = layout.Positions[line.End - 1] + Vec2(0, HalfCapitalHeight) * layout.Size;
    // Positions are at the left edges of letters, where text that runs from right to left continues, even
    // after a space.
    const Letter& last = _letters[line.End - 1];
    if (last.DirectionLevel % 2) return end * EmSize();
    end.x += widthOf(last);
  }
  // The layout leaves out the spaces at the end of the line. Those on the left would be outside the label.
  for (size_t i = line.End; i < _letters.size(); ++i)
    if (_letters[i].DirectionLevel % 2 == 0) end.x += widthOf(_letters[i]);
  return end * EmSize();
}

float Label::RelativeLetterPosition(size_t letter) const {
  const TextLayout& layout = Layout();
  const float middle = _letters[letter].Advance * _letters[letter].Size * layout.Size / 2;
  return (layout.Positions[letter].x + middle - LeftEnd(Align, layout.Width)) / layout.Width;
}

// Chooses the size at which the glyphs are drawn, in pixels. While the text grows or shrinks, only a few
// sizes are used, and the glyphs are stretched. `emPixels`: current size of the text.
int Label::ChooseGlyphSize(float emPixels) {
  const bool isSteady = std::abs(emPixels - _emPixels) < 0.01f || _glyphSize == 0;
  _emPixels = emPixels;
  const auto limited = [](float size) {
    return std::clamp(int(std::lround(size)), MinGlyphSize, MaxGlyphSize);
  };
  const bool isTooStretched = emPixels > float(_glyphSize) * 1.6f || emPixels < float(_glyphSize) * 0.6f;
  if (isSteady) {
    _glyphSize = limited(emPixels);
  } else if (isTooStretched) {
    // Chooses the next larger of the sizes 8, 11, 16, 23, 32 …, which are powers of the square root of 2.
    const float exponent = std::ceil(2 * std::log2(std::max(emPixels, 1.0f)));
    _glyphSize = limited(std::exp2(exponent / 2));
  }
  return _glyphSize;
}

// Maps letters to the screen. The unit of length is the text pixel: it is as large as a screen pixel, but
// rotates with the text.
struct Label::Pen {
  Transform2D ToScreen;         // from text pixels; its y axis points down
  float Em;                     // the text's size in text pixels
  float PixelsPerUnit;          // text pixels in one unit of the node
  int GlyphSize = 0;            // size at which the letters are drawn
  bool IsPixelAligned = false;  // whether glyphs are neither stretched nor rotated
};

void Label::OnDraw(Painter& painter) {
  if (Color.A <= 0 || Text().empty()) return;
  const DesignScale& design = painter.Design();
  const TextLayout& layout = LayOutFor(design);
  const Transform2D transform = painter.TransformOf(Host());
  const float pixelsPerUnit = Length(transform.Y);
  if (pixelsPerUnit <= 0 || transform.X == Vec2(0, 0)) return;

  const Vec2 right = transform.X / pixelsPerUnit, down = -transform.Y / pixelsPerUnit;
  Pen pen{.ToScreen = {right, down, transform.Origin},
          .Em = pixelsPerUnit * EmSize(design),
          .PixelsPerUnit = pixelsPerUnit};
  const Vec2 extent = ExtentOf(layout, Align, FromTop) * pen.Em;
  const Vec2 reach = glm::abs(right) * extent.x + glm::abs(down) * extent.y;
  if (Poses.empty() && !painter.IsVisible(transform.Origin - reach, transform.Origin + reach)) return;

  FitToPixels(pen);
  if (_style.Outline) {
    DrawPass(painter, pen, true, ShadowDrop);
    DrawPass(painter, pen, true, 0);
  }
  DrawPass(painter, pen, false, 0);
}

// Chooses the size of the glyphs. Aligns upright text to whole pixels, unless it is moving: then the
// alignment would make it stutter.
void Label::FitToPixels(Pen& pen) {
  auto& [right, down, origin] = pen.ToScreen;
  const bool isMoving = _glyphSize > 0 && origin != _origin;  // the size is 0 until the label is drawn
  _origin = origin;
  const float emPixels = pen.Em * _layout.Size;
  pen.GlyphSize = ChooseGlyphSize(emPixels);
  const bool isUpright = Length(right - Vec2(1, 0)) < 0.001f && Length(down - Vec2(0, 1)) < 0.001f;
  pen.IsPixelAligned = isUpright && std::abs(float(pen.GlyphSize) - emPixels) <= 0.5f;
  if (pen.IsPixelAligned && !isMoving) origin = {std::round(origin.x), std::round(origin.y)};
}

// Draws all letters once: either the letters themselves, or the thicker shapes of their outline or shadow.
// `shadowOffset`: distance by which the shapes are moved down, in em.
void Label::DrawPass(Painter& painter, const Pen& pen, bool outline, float shadowOffset) {
  static std::vector<Vertex> vertices;  // empty between calls, but keeps its memory
  Texture page = Texture::None;
  const auto flush = [&] {
    if (vertices.empty()) return;
    std::copy(vertices.begin(), vertices.end(), painter.AddQuads(Host(), page, int(vertices.size()) / 4));
    vertices.clear();
  };
  for (const TextLayout::Line& line : _layout.Lines)
    for (size_t i = line.Begin; i < line.End; ++i) {
      const float relativeSize = _letters[i].Size;
      int glyphSize = pen.GlyphSize;
      if (relativeSize != 1) glyphSize = std::max(1, int(std::lround(float(glyphSize) * relativeSize)));
      const GlyphAtlas::Glyph& glyph = painter.Glyphs().Get(_glyphs[i], glyphSize, outline);
      if (glyph.Region.Page == Texture::None) continue;
      if (glyph.Region.Page != page) flush();
      page = glyph.Region.Page;
      const float emPixels = pen.Em * _layout.Size * relativeSize;
      const float stretch = pen.IsPixelAligned ? 1 : emPixels / float(glyphSize);
      AddLetter(vertices, pen, i, glyph, stretch, shadowOffset, ColorOf(i, outline));
    }
  flush();
}

VertexColor Label::ColorOf(size_t letter, bool outline) const {
  if (_glyphs[letter].Face == Typeface::Emoji) return VertexColor(White.WithAlpha(Color.A));
  if (outline) return VertexColor(_style.Outline->WithAlpha(_style.Outline->A * Color.A));
  const std::optional<engine::Color>& ownColor = _letters[letter].Color;
  return VertexColor(ownColor ? ownColor->WithAlpha(Color.A) : Color);
}

// Adds the rectangle of a letter to `vertices`. Computes it in text pixels, whose y axis points down, while
// that of the layout points up. `stretch`: length of a pixel of the glyph, in text pixels.
void Label::AddLetter(std::vector<Vertex>& vertices, const Pen& pen, size_t letter,
                      const GlyphAtlas::Glyph& glyph, float stretch, float shadowOffset,
                      VertexColor color) const {
  const float emPixels = pen.Em * _layout.Size;
  Vec2 position = _layout.Positions[letter] * pen.Em;
  position.y = shadowOffset * emPixels - position.y;
  if (pen.IsPixelAligned) position = {std::round(position.x), std::round(position.y)};
  Vec2 min = position + Vec2(glyph.Left, -glyph.Top) * stretch;
  Vec2 max = min + Vec2(glyph.Region.Pixels.Width, glyph.Region.Pixels.Height) * stretch;

  Transform2D toScreen = pen.ToScreen;
  if (letter < Poses.size()) {
    const Vec2 halfSize(_letters[letter].Advance / 2, -HalfCapitalHeight);
    const Vec2 centre = position + halfSize * emPixels * _letters[letter].Size;
    toScreen = ApplyPose(Poses[letter], toScreen, centre, pen.PixelsPerUnit);
    min -= centre;
    max -= centre;
  }
  const TextureRegion& region = glyph.Region;
  vertices.push_back({toScreen.At(min), color, region.Min});
  vertices.push_back({toScreen.At({max.x, min.y}), color, {region.Max.x, region.Min.y}});
  vertices.push_back({toScreen.At(max), color, region.Max});
  vertices.push_back({toScreen.At({min.x, max.y}), color, {region.Min.x, region.Max.y}});
}

}  // namespace engine
