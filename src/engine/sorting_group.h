// Draws a whole subtree in one place from back to front.
#pragma once

#include "engine/component.h"

namespace engine {

// Keeps a node and all below it together as one thing at the node's layer, order and depth: nothing from
// outside comes between them.
class SortingGroup : public Component {
 public:
  void OnDrawTree(Painter& painter) override;
};

}  // namespace engine
