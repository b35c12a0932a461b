// Changes the drawing order of a node and all its descendants.
#pragma once

#include "engine/node.h"

namespace game {

struct SortingTools {
  // Moves the container and all its descendants to the layer, and adds `orderIncrease` to their orders.
  static void IncreaseSortingLayer(engine::Node& container, engine::Layer layer, int orderIncrease);
  // Like IncreaseSortingLayer, but also sets the container's own depth, relative to its parent.
  static void ChangeContainerSorting(engine::Node& container, engine::Layer layer, int layerInc, float zPos);
};

}  // namespace game
