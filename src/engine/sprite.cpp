#include "engine/sprite.h"

#include "engine/fields.h"
#include "engine/painter.h"

namespace engine {
namespace {

const Register<Sprite> registered{"sprite"};

// Positions of the four lines that divide a nine-slice along one axis: `From` in the picture, from 0 to 1,
// and `To` in the node's units.
struct SliceEdges {
  float From[4], To[4];
  SliceEdges(float before, float after, float own, float size, float scale, bool flip)
      : From{0, before / own, 1 - after / own, 1},
        To{-size / 2, -size / 2 + before * scale, size / 2 - after * scale, size / 2} {
    if (flip)
      for (float& to : To) to = -to;
  }
};

// Returns the factor for the edges of a nine-slice. They keep their thickness, unless the sprite is too small
// for them. If the picture stretches only sideways, its edges are scaled with the sprite's height instead.
float EdgeScale(const PicturePages::LoadedPicture& picture, Vec2 size, float frameScale) {
  const Margins& margins = picture.Margins;
  const float maxScaleX = size.x / (margins.Left + margins.Right);
  const bool stretchesOnlySideways = margins.Top + margins.Bottom == 0;
  if (stretchesOnlySideways) return std::min(size.y / picture.Size.y, maxScaleX);
  return std::min({frameScale, size.y / (margins.Top + margins.Bottom), maxScaleX});
}

// Whether any part of a rectangle in the node's space would be visible.
bool IsVisible(const Painter& painter, const Transform2D& transform, const Rect& area) {
  const Vec2 middle = transform.At((area.Min + area.Max) / 2.0f), half = (area.Max - area.Min) / 2.0f;
  const Vec2 reach = glm::abs(transform.X * half.x) + glm::abs(transform.Y * half.y);
  return painter.IsVisible(middle - reach, middle + reach);
}

}  // namespace

void Sprite::Describe(Fields& fields) {
  fields("picture", Picture);
  fields("size", Size);
  fields("color", Color);
  fields("flipX", FlipX);
  fields("flipY", FlipY);
  fields("additive", Additive);
}

void Sprite::OnDraw(Painter& painter) {
  if (!Picture || Color.A <= 0) return;
  const PicturePages::LoadedPicture& picture = painter.Find(Picture);
  if (picture.Margins && Size != Vec2(0, 0)) return DrawSlices(painter);

  Vec2 scale = Size == Vec2(0, 0) ? Vec2(1, 1) : Size / picture.Size;
  if (FlipX) scale.x = -scale.x;
  if (FlipY) scale.y = -scale.y;
  const Transform2D transform = painter.TransformOf(Host());
  const Vec2 min = picture.Bounds.Min * scale, max = picture.Bounds.Max * scale;
  if (!IsVisible(painter, transform, {min, max})) return;
  const VertexColor color(Color, Additive);
  const TextureRegion& part = picture.Region;
  Vertex* vertex = painter.AddQuads(Host(), part.Page, 1);
  vertex[0] = {transform.At({min.x, max.y}), color, part.Min};
  vertex[1] = {transform.At(max), color, {part.Max.x, part.Min.y}};
  vertex[2] = {transform.At({max.x, min.y}), color, part.Max};
  vertex[3] = {transform.At(min), color, {part.Min.x, part.Max.y}};
}

// Draws the picture as a nine-slice: nine quads, of which all except the corners are stretched.
void Sprite::DrawSlices(Painter& painter) const {
  const PicturePages::LoadedPicture& picture = painter.Find(Picture);
  const Margins& margins = picture.Margins;
  const float scale = EdgeScale(picture, Size, painter.Design().FrameScale);
  const SliceEdges x(margins.Left, margins.Right, picture.Size.x, Size.x, scale, FlipX);
  // The y axis of pictures points down, so `FlipY` is inverted.
  const SliceEdges y(margins.Top, margins.Bottom, picture.Size.y, Size.y, scale, !FlipY);

  const Transform2D transform = painter.TransformOf(Host());
  if (!IsVisible(painter, transform, {Size / -2.0f, Size / 2.0f})) return;
  const TextureRegion& part = picture.Region;
  const VertexColor color(Color, Additive);
  const auto corner = [&](int column, int row) {
    const Vec2 from(x.From[column], y.From[row]);
    return Vertex{transform.At({x.To[column], y.To[row]}), color, part.Min + from * (part.Max - part.Min)};
  };
  Vertex* vertex = painter.AddQuads(Host(), part.Page, 9);
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      *vertex++ = corner(column, row);
      *vertex++ = corner(column + 1, row);
      *vertex++ = corner(column + 1, row + 1);
      *vertex++ = corner(column, row + 1);
    }
}

}  // namespace engine
