#include "engine/mesh.h"

#include <algorithm>
#include <span>

#include "engine/fields.h"
#include "engine/painter.h"

namespace engine {
namespace {
const Register<Mesh> registered{"Mesh"};
}

void Mesh::Point::Describe(Fields& fields) {
  fields("Place", Place);
  fields("Color", Color);
}

void Mesh::Describe(Fields& fields) {
  fields("Points", Points);
  fields("Triangles", Triangles);
  fields("Color", Color);
  fields("Additive", Additive);
}

void Mesh::OnDraw(Painter& painter) {
  if (Color.A <= 0) return;
  const Transform2D transform = painter.TransformOf(Host());
  static std::vector<Vertex> vertices;  // both static, to reuse their memory
  static std::vector<uint16_t> indices;
  vertices.clear();
  indices.clear();
  const TextureRegion white = painter.Pages().White();
  Vec2 min(INFINITY), max(-INFINITY);
  for (const Point& point : Points) {
    const engine::Color& own = point.Color;
    const engine::Color color{own.R * Color.R, own.G * Color.G, own.B * Color.B, own.A * Color.A};
    const Vec2 position = transform.At(point.Place);
    vertices.push_back({position, VertexColor(color, Additive), white.Min});
    min = glm::min(min, position);
    max = glm::max(max, position);
  }
  if (!painter.IsVisible(min, max)) return;
  const auto isValid = [this](int index) { return index >= 0 && index < int(Points.size()); };
  for (size_t i = 0; i + 3 <= Triangles.size(); i += 3) {
    const auto triangle = std::span(Triangles).subspan(i, 3);
    if (std::ranges::all_of(triangle, isValid))
      indices.insert(indices.end(), triangle.begin(), triangle.end());
  }
  painter.AddTriangles(Host(), white.Page, vertices, indices);
}

}  // namespace engine
