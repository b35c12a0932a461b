// Component that makes text and the edges of nine-slices look the same size everywhere, although screens,
// dialogs and the map use units of different sizes.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/enum_names.h"

namespace engine {

struct DesignScale {
  float TextScale = 1;       // factor for the sizes of text styles
  float FrameScale = 0.65f;  // factor for the edges of nine-slices
  bool operator==(const DesignScale&) const = default;
};

enum class Space : uint8_t { Screen, Dialog, Map };
ValueNames EnumNames(Space);

// Scales text and the edges of nine-slices on this node and below it, so that they look the same size
// everywhere. The scale is needed because units differ in size: the width of a phone is 7 units in
// Space::Screen (the default without this component), 8 in Space::Dialog and 10.24 in Space::Map.
class DesignSpace : public Component {
 public:
  engine::Space Space = engine::Space::Screen;

  void Describe(Fields& fields) override;
  void OnDrawTree(Painter& painter) override;
  const DesignScale& Scale() const;
  // Returns the scale of the nearest DesignSpace, on the node itself or on an ancestor. If there is none,
  // returns the scale of Space::Screen.
  static const DesignScale& Of(const Node& node);
};

}  // namespace engine
