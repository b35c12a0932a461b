// Vectors, colours and rectangles. Angles are in degrees, lengths in world units (one board cell is one
// unit).
#pragma once

#include <cmath>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Matrix = glm::mat4;

inline constexpr float Pi = 3.14159265f;
inline constexpr float DegreesToRadians = Pi / 180.0f;

// Colour with channels from 0 to 1. The channels aren't multiplied by alpha.
struct Color {
  float R = 1, G = 1, B = 1, A = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
};

inline constexpr Color White{1, 1, 1, 1};

struct Rect {
  Vec2 Min{0, 0}, Max{0, 0};
  float Width() const { return Max.x - Min.x; }
  float Height() const { return Max.y - Min.y; }
  bool Contains(Vec2 p) const { return p.x >= Min.x && p.x <= Max.x && p.y >= Min.y && p.y <= Max.y; }
};

inline float Lerp(float from, float to, float t) { return from + (to - from) * t; }
inline Vec3 Lerp(Vec3 from, Vec3 to, float t) { return from + (to - from) * t; }
inline Color Lerp(Color a, Color b, float t) {
  return {Lerp(a.R, b.R, t), Lerp(a.G, b.G, t), Lerp(a.B, b.B, t), Lerp(a.A, b.A, t)};
}
inline float Length(Vec3 v) { return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z); }
inline float Length(Vec2 v) { return std::sqrt(v.x * v.x + v.y * v.y); }

}  // namespace engine
