// How big type and frames are in the spaces that screens are built in.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/enum_names.h"

namespace engine {

struct DesignScale {
  float Type = 1;        // the type scale, in units of the space
  float Frames = 0.65f;  // the edges of nine-slices
  bool operator==(const DesignScale&) const = default;
};

enum class Space : uint8_t { Screen, Dialog, Map };
ValueNames EnumNames(Space);

// Says for a node and all below it how wide a phone is there: 7 units (a screen, as everywhere without this
// component), 8 (a dialog) or 10.24 (the map). Type and frames then have the same size for the eye.
class DesignSpace : public Component {
 public:
  engine::Space Space = engine::Space::Screen;

  void Describe(Fields& fields) override;
  void OnDrawTree(Painter& painter) override;
  const DesignScale& Scale() const;
  // What holds for a node.
  static const DesignScale& Of(const Node& node);
};

}  // namespace engine
