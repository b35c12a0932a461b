// Draws a whole subtree as a single item.
#pragma once

#include "engine/component.h"

namespace engine {

// Draws a node and everything below it as a single item, at the node's layer, order and depth: nothing else
// is drawn in between.
class SortingGroup : public Component {
 public:
  void OnDrawTree(Painter& painter) override;
};

}  // namespace engine
