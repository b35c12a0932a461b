// Moves whole groups of pictures to another place in the drawing order.
#pragma once

#include "engine/node.h"

namespace game {

struct SortingTools {
  // Puts the container and all below it into the layer, and raises their orders.
  static void IncreaseSortingLayer(engine::Node& container, engine::Layer layer, int orderIncrease);
  // The same, and sets the container's own depth below its parent.
  static void ChangeContainerSorting(engine::Node& container, engine::Layer layer, int layerInc, float zPos);
};

}  // namespace game
