#include "engine/sprite.h"

#include "engine/fields.h"
#include "engine/painter.h"

namespace engine {
namespace {

const Register<Sprite> registered{"sprite"};

// Positions of the four lines that divide a nine-slice, on one axis: on the picture (From, 0 to 1) and in the
// node (To).
struct Cuts {
  float From[4], To[4];
  Cuts(float before, float after, float own, float size, float scale, bool flip)
      : From{0, before / own, 1 - after / own, 1},
        To{-size / 2, -size / 2 + before * scale, size / 2 - after * scale, size / 2} {
    if (flip)
      for (float& to : To) to = -to;
  }
};

// Whether any part of a rectangle in the node's space would be visible.
bool IsSeen(const Painter& painter, const Plane& plane, const Rect& area) {
  const Vec2 middle = plane.At((area.Min + area.Max) / 2.0f), half = (area.Max - area.Min) / 2.0f;
  const Vec2 reach = glm::abs(plane.X * half.x) + glm::abs(plane.Y * half.y);
  return painter.Sees(middle - reach, middle + reach);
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
  const PicturePages::Place& place = painter.Find(Picture);
  if (place.Margins && Size != Vec2(0, 0)) return DrawSlices(painter);

  Vec2 scale = Size == Vec2(0, 0) ? Vec2(1, 1) : Size / place.Size;
  if (FlipX) scale.x = -scale.x;
  if (FlipY) scale.y = -scale.y;
  const Plane plane = painter.PlaneOf(Host());
  const Vec2 min = place.Edges.Min * scale, max = place.Edges.Max * scale;
  if (!IsSeen(painter, plane, {min, max})) return;
  const Vec2 corners[] = {plane.At({min.x, max.y}), plane.At(max), plane.At({max.x, min.y}), plane.At(min)};

  const VertexColor color(Color, Additive);
  const PagePart& part = place.Part;
  Vertex* vertex = painter.AddQuads(Host(), part.Page, 1);
  vertex[0] = {corners[0], color, part.Min};
  vertex[1] = {corners[1], color, {part.Max.x, part.Min.y}};
  vertex[2] = {corners[2], color, part.Max};
  vertex[3] = {corners[3], color, {part.Min.x, part.Max.y}};
}

// Draws the picture as a nine-slice. Its edges keep their thickness, unless the sprite is too small for them.
void Sprite::DrawSlices(Painter& painter) const {
  const PicturePages::Place& place = painter.Find(Picture);
  const Margins& m = place.Margins;
  const bool sideways = m.Top + m.Bottom == 0;  // whether it stretches in one direction only
  const float wanted = sideways ? Size.y / place.Size.y : painter.Design().Frames;
  const float fitting = sideways ? wanted : Size.y / (m.Top + m.Bottom);
  const float scale = std::min({wanted, fitting, Size.x / (m.Left + m.Right)});
  const Cuts x(m.Left, m.Right, place.Size.x, Size.x, scale, FlipX);
  const Cuts y(m.Top, m.Bottom, place.Size.y, Size.y, scale, !FlipY);  // the y axis of pictures points down

  const Plane plane = painter.PlaneOf(Host());
  if (!IsSeen(painter, plane, {Size / -2.0f, Size / 2.0f})) return;
  const PagePart& part = place.Part;
  const VertexColor color(Color, Additive);
  const auto corner = [&](int column, int row) {
    const Vec2 from(x.From[column], y.From[row]);
    return Vertex{plane.At({x.To[column], y.To[row]}), color, part.Min + from * (part.Max - part.Min)};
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
