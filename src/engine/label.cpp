#include "engine/label.h"

#include "engine/fields.h"
#include "engine/painter.h"
#include "engine/text_clusters.h"
#include "engine/texts.h"
#include "engine/utf8.h"

namespace engine {
namespace {

const Register<Label> registered{"label"};

constexpr int MinGlyphSize = 8, MaxGlyphSize = 250;
constexpr float LineHeight = 1.15f;  // in em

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

}  // namespace

void Label::Describe(Fields& fields) {
  TextOrKey textOrKey{};
  fields("text", textOrKey);
  if (!textOrKey.Text.empty())
    Set(HasTerm(textOrKey.Text) ? Kind::Term : Kind::Markup, std::move(textOrKey.Text));
  TextStyle style = Style;
  fields("style", style);
  if (style != Style) SetStyle(style);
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

const std::string& Label::Text() const { return _kind == Kind::Term ? Term(_text) : _text; }

// Reads the markup, and finds the typeface and width of each letter.
void Label::ReadLetters() const {
  const std::string& text = Text();
  _letters = _kind == Kind::Plain ? ReadPlain(text) : ReadMarkup(text);
  _glyphs.clear();
  Fonts& fonts = Fonts::Instance();
  // Returns the typeface of a space: that of the letters around it, or Dosis if they differ, because some
  // other typefaces have spaces as wide as a whole character.
  const auto spaceFace = [&](size_t i) {
    if (i == 0 || i + 1 == _letters.size()) return Typeface::DosisBold;
    const Typeface before = _glyphs.back().Face;
    return fonts.Find(_letters[i + 1].Code, Style.ExtraBold).Face == before ? before : Typeface::DosisBold;
  };
  for (size_t i = 0; i < _letters.size(); ++i) {
    Letter& letter = _letters[i];
    const Fonts::GlyphInfo& found = fonts.Find(letter.Code, Style.ExtraBold, spaceFace(i));
    if (i && _glyphs.back().Face == found.Face)
      letter.Kerning = fonts.Kerning(found.Face, _glyphs.back().Code, found.Code);
    letter.Advance = found.Advance;
    _glyphs.push_back(found);
  }
}

const TextLayout& Label::LayOutFor(const DesignScale& design) const {
  if (!_hasLetters || _extraBold != Style.ExtraBold || _language != LanguageChangeCount()) {
    ReadLetters();
    _hasLetters = true, _laidOut = false;
    _extraBold = Style.ExtraBold;
    _language = LanguageChangeCount();
  }
  const TextBox box{Width / EmSize(design),
                    Lines,
                    MinScale,
                    Spacing / 100,
                    LineHeight,
                    Align,
                    FromTop,
                    LastLines,
                    _kind == Kind::Plain && !LastLines};
  if (_laidOut && box == _box) return _layout;
  _layout = LayOut(_letters, box);
  _box = box;
  _laidOut = true;
  return _layout;
}

// Adds the width of the spaces at the end of the last line, because the layout leaves them out.
Vec2 Label::EndPosition() const {
  const TextLayout& layout = Layout();
  if (layout.Lines.empty()) return {0, 0};
  const TextLayout::Line& line = layout.Lines.back();
  Vec2 end{0, 0};
  size_t after = line.End;
  if (line.End > line.Begin) {
    end = layout.Positions[line.End - 1] + Vec2(0, HalfCapitalHeight) * layout.Size;
    if (!IsRightToLeft(_letters[line.End - 1].Code)) --after;
  }
  for (size_t i = after; i < _letters.size(); ++i)
    end.x += _letters[i].Size * _letters[i].Advance * layout.Size;
  return end * EmSize();
}

float Label::RelativeLetterPosition(size_t letter) const {
  const TextLayout& layout = Layout();
  const float left = Align == Align::Left ? 0 : Align == Align::Right ? -layout.Width : -layout.Width / 2;
  const float middle = _letters[letter].Advance * _letters[letter].Size * layout.Size / 2;
  return (layout.Positions[letter].x + middle - left) / layout.Width;
}

// Chooses the size at which the glyphs are drawn, in pixels. While the text grows or shrinks, only a few
// sizes are used, and the glyphs are stretched. `emPixels`: current size of the text.
int Label::ChooseGlyphSize(float emPixels) {
  const bool keepsSize = std::abs(emPixels - _emPixels) < 0.01f || _glyphSize == 0;
  _emPixels = emPixels;
  const auto limited = [](float size) {
    return std::clamp(int(std::lround(size)), MinGlyphSize, MaxGlyphSize);
  };
  if (keepsSize) return _glyphSize = limited(emPixels);
  if (emPixels > float(_glyphSize) * 1.6f || emPixels < float(_glyphSize) * 0.6f)
    _glyphSize = limited(std::exp2(std::ceil(std::log2(std::max(emPixels, 1.0f)) * 2) / 2));
  return _glyphSize;
}

// Maps letters to the screen. The unit of length is the text pixel: it is as large as a screen pixel, but
// rotates with the text.
struct Label::Pen {
  Vec2 Right, Down, Origin;  // the axes and the origin of text pixels, on the screen
  float Em;                  // the text's size in text pixels
  float PixelsPerUnit;       // text pixels in one unit of the node
  int GlyphSize;             // size at which the letters are drawn
  bool IsPixelAligned;       // whether glyphs are neither stretched nor rotated
};

void Label::OnDraw(Painter& painter) {
  if (Color.A <= 0 || Text().empty()) return;
  const DesignScale& design = painter.Design();
  const TextLayout& layout = LayOutFor(design);
  const Transform2D transform = painter.TransformOf(Host());
  const float pixelsPerUnit = Length(transform.Y);
  if (pixelsPerUnit <= 0 || transform.X == Vec2(0, 0)) return;

  Pen pen{transform.X / pixelsPerUnit,
          -transform.Y / pixelsPerUnit,
          transform.Origin,
          pixelsPerUnit * EmSize(design),
          pixelsPerUnit,
          0,
          false};
  const Vec2 reach = ExtentOf(layout, Align, FromTop) * pen.Em;
  const Vec2 pixels = glm::abs(pen.Right) * reach.x + glm::abs(pen.Down) * reach.y;
  if (Poses.empty() && !painter.IsVisible(pen.Origin - pixels, pen.Origin + pixels)) return;
  const bool isStill = _glyphSize == 0 || pen.Origin == _origin;
  _origin = pen.Origin;
  pen.GlyphSize = ChooseGlyphSize(pen.Em * layout.Size);
  pen.IsPixelAligned = Length(pen.Right - Vec2(1, 0)) < 0.001f && Length(pen.Down - Vec2(0, 1)) < 0.001f &&
                       std::abs(float(pen.GlyphSize) - pen.Em * layout.Size) <= 0.5f;
  // Aligns the text to whole pixels, unless it is moving: then the alignment would make it stutter.
  if (pen.IsPixelAligned && isStill) pen.Origin = {std::round(pen.Origin.x), std::round(pen.Origin.y)};

  if (Style.Outline) {
    DrawPass(painter, pen, true, ShadowDrop);
    DrawPass(painter, pen, true, 0);
  }
  DrawPass(painter, pen, false, 0);
}

void Label::DrawPass(Painter& painter, const Pen& pen, bool outline, float shadowOffset) {
  const engine::Color plain = outline ? Style.Outline->WithAlpha(Style.Outline->A * Color.A) : Color;
  static std::vector<Vertex> vertices;  // empty between calls, but keeps its memory
  Texture page = Texture::None;
  const auto flush = [&] {
    if (vertices.empty()) return;
    std::copy(vertices.begin(), vertices.end(), painter.AddQuads(Host(), page, int(vertices.size()) / 4));
    vertices.clear();
  };
  for (const TextLayout::Line& line : _layout.Lines)
    for (size_t i = line.Begin; i < line.End; ++i) {
      const Letter& letter = _letters[i];
      const int glyphSize = letter.Size == 1
                                ? pen.GlyphSize
                                : std::max(1, int(std::lround(float(pen.GlyphSize) * letter.Size)));
      const GlyphAtlas::Glyph& glyph = painter.Glyphs().Get(_glyphs[i], glyphSize, outline);
      if (glyph.Region.Page == Texture::None) continue;
      if (glyph.Region.Page != page) flush();
      page = glyph.Region.Page;
      const bool painted = _glyphs[i].Face != Typeface::Emoji;
      const VertexColor color(!painted                   ? White.WithAlpha(Color.A)
                              : outline || !letter.Color ? plain
                                                         : letter.Color->WithAlpha(Color.A));
      const float stretch = pen.IsPixelAligned ? 1 : pen.Em * _layout.Size * letter.Size / float(glyphSize);
      AddLetter(vertices, pen, i, glyph, stretch, shadowOffset, color);
    }
  flush();
}

void Label::AddLetter(std::vector<Vertex>& vertices, const Pen& pen, size_t i, const GlyphAtlas::Glyph& glyph,
                      float stretch, float shadowOffset, VertexColor color) const {
  const float size = pen.Em * _layout.Size;
  Vec2 position = _layout.Positions[i] * pen.Em;
  position.y = shadowOffset * size - position.y;
  if (pen.IsPixelAligned) position = {std::round(position.x), std::round(position.y)};
  Vec2 min = position + Vec2(glyph.Left, -glyph.Top) * stretch;
  Vec2 max = min + Vec2(glyph.Region.Pixels.Width, glyph.Region.Pixels.Height) * stretch;

  Vec2 right = pen.Right, down = pen.Down, origin = pen.Origin;
  if (i < Poses.size()) {
    const Pose& pose = Poses[i];
    const Vec2 middle =
        position + Vec2(_letters[i].Advance / 2, -HalfCapitalHeight) * size * _letters[i].Size;
    const Vec2 moved = middle + Vec2(pose.Offset.x, -pose.Offset.y) * pen.PixelsPerUnit;
    const float sin = std::sin(pose.Angle * DegreesToRadians), cos = std::cos(pose.Angle * DegreesToRadians);
    origin += right * moved.x + down * moved.y;
    right = (pen.Right * cos - pen.Down * sin) * pose.Scale;
    down = (pen.Right * sin + pen.Down * cos) * pose.Scale;
    min -= middle, max -= middle;
  }
  const auto corner = [&](float x, float y, Vec2 from) {
    vertices.push_back({origin + right * x + down * y, color, from});
  };
  const TextureRegion& part = glyph.Region;
  corner(min.x, min.y, part.Min);
  corner(max.x, min.y, {part.Max.x, part.Min.y});
  corner(max.x, max.y, part.Max);
  corner(min.x, max.y, {part.Min.x, part.Max.y});
}

}  // namespace engine
