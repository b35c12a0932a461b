// A picture by its name. Its size is always known; its pixels come to the graphics card when it is drawn.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/image.h"
#include "engine/math.h"
#include "engine/packed_pictures.h"
#include "engine/value.h"

namespace engine {

struct PictureInfo;

class Picture {
 public:
  // None: nothing is drawn.
  Picture() = default;
  // The picture at assets/pictures/<name>.svg ("items/cube_red"). One that is missing is reported and drawn
  // as a loud checkerboard.
  explicit Picture(std::string_view name);
  // A picture that was made or fetched while the game runs (128 pixels a world unit). Where one of that name
  // is shown already, it changes. It is forgotten when the run ends, and only then: a list that shows ever
  // new photos gives its rows a fixed set of names ("photo 1" to "photo 30").
  static Picture FromImage(std::string_view name, Image image);
  static bool Exists(std::string_view name);

  explicit operator bool() const { return _id != 0; }
  bool operator==(const Picture&) const = default;

  const std::string& Name() const;
  // In world units.
  Vec2 Size() const;
  // Only for pictures that are stretched in their middle; they are drawn as nine slices.
  const engine::Margins& Margins() const;
  // Copies that are made once and then cost no more than the picture itself. Hue in degrees; saturation and
  // brightness are factors.
  Picture Grey() const;
  Picture Recolored(float hue, float saturation = 1, float brightness = 1) const;

  // For whoever draws.
  uint32_t Number() const { return _id; }
  const PictureInfo& Info() const;

 private:
  explicit Picture(uint32_t id) : _id(id) {}
  uint32_t _id = 0;
};

// What is known of a picture besides where it was packed.
struct PictureInfo {
  std::string Name;
  Vec2 Size{1, 1};
  engine::Margins Margins;
  std::unique_ptr<const Image> Own;  // made while the game runs
  uint32_t Version = 0;              // grows when that image changes
  // A copy of another picture with changed colours.
  Picture Original;
  float Hue = 0, Saturation = 1, Brightness = 1;
};

// By name, in templates.
bool ReadField(const Value& value, Picture& field);

}  // namespace engine
