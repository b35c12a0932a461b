// The index of the packed pictures, written by tools/pack_pictures.
#pragma once

#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/pixel_size.h"

namespace engine {

// Edges of a nine-slice that aren't stretched, in world units.
struct Margins {
  float Left = 0, Right = 0, Top = 0, Bottom = 0;
  explicit operator bool() const { return Left > 0; }
};

struct PackedPages {
  struct Page {
    std::string File;
    PixelSize Size;
    bool IsStandalone = false;  // holds one large picture, which is unloaded when it isn't used
  };
  struct Entry {
    std::string Name;
    int Page = 0;
    PixelRect Area;
    Rect Bounds;  // of the part without transparent edges, relative to the picture's centre, in world units
    Vec2 Size;    // of the whole picture, in world units
    engine::Margins Margins;
  };
  std::vector<Page> Pages;
  std::vector<Entry> Pictures;

  // Reads the index of the picture set "full" (128 pixels per world unit) or "half" (64). If it is missing,
  // logs an error and returns an empty index.
  static PackedPages Read(const std::string& set);
};

}  // namespace engine
