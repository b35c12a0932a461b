// The index of the packed pictures, which tools/pack_pictures writes.
#pragma once

#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/pixel_size.h"

namespace engine {

// What a nine-slice keeps unstretched at its edges, in world units.
struct Margins {
  float Left = 0, Right = 0, Top = 0, Bottom = 0;
  explicit operator bool() const { return Left > 0; }
};

struct PackedPages {
  struct Page {
    std::string File;
    PixelSize Size;
    bool Alone = false;  // holds one big picture, loaded while it is shown
  };
  struct Entry {
    std::string Name;
    int Page = 0;
    PixelRect Place;
    Rect Edges;  // of that place, from the picture's middle, in world units
    Vec2 Size;   // of the whole picture
    engine::Margins Margins;
  };
  std::vector<Page> Pages;
  std::vector<Entry> Pictures;

  // The set "full" (128 pixels a world unit) or "half" (64). Empty when it is missing, which is reported.
  static PackedPages Read(const std::string& set);
};

}  // namespace engine
