// Pictures, which are identified by name. The size of a picture is known even before its pixels are loaded.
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
  // An empty picture: nothing is drawn.
  Picture() = default;
  // The picture at assets/pictures/<name>.svg ("items/cube_red"). If the file is missing, logs an error and
  // draws a garish checkerboard.
  explicit Picture(std::string_view name);
  // Creates a picture at runtime, for example from a photo. 128 pixels correspond to one world unit. If a
  // picture with this name already exists, its content changes wherever it is shown. Pictures are kept until
  // the game shuts down. So a list that shows more and more photos should reuse a fixed set of names ("photo
  // 1" to "photo 30").
  static Picture FromImage(std::string_view name, Image image);
  static bool Exists(std::string_view name);

  explicit operator bool() const { return _id != 0; }
  bool operator==(const Picture&) const = default;

  const std::string& Name() const;
  // Size in world units.
  Vec2 Size() const;
  // Edges that aren't stretched. Only pictures that are drawn as nine-slices have them.
  const engine::Margins& Margins() const;
  // Returns a grey copy of the picture. Copies are cached, so they don't follow later calls of FromImage.
  Picture Grey() const;

  // Only needed by code that draws pictures.
  uint32_t Id() const { return _id; }
  const PictureInfo& Info() const;

 private:
  explicit Picture(uint32_t id) : _id(id) {}
  uint32_t _id = 0;
};

// Everything that is known about a picture, except for its place on a packed page.
struct PictureInfo {
  std::string Name;
  Vec2 Size{1, 1};
  engine::Margins Margins;
  std::unique_ptr<const Image> RuntimeImage;  // set if the picture was created at runtime
  uint32_t Version = 0;                       // incremented when `RuntimeImage` changes
  Picture Original;                           // set if this is a grey copy
};

// Finds the picture that a template refers to by name.
bool ReadField(const Value& value, Picture& field);

}  // namespace engine
