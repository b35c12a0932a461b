// Keeps a subtree together in the draw order.
#pragma once

#include "engine/component.h"

namespace engine {

// Draws a node and its descendants together, at the node's layer, order and depth. Nothing else is drawn in
// between.
class SortingGroup : public Component {
 public:
  void OnDrawTree(Painter& painter) override;
};

}  // namespace engine
