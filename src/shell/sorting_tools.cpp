#include "shell/sorting_tools.h"

namespace game {

void SortingTools::IncreaseSortingLayer(engine::Node& container, engine::Layer layer, int orderIncrease) {
  container.Layer = layer;
  container.Order += orderIncrease;
  container.ForEachChild([&](engine::Node& child) { IncreaseSortingLayer(child, layer, orderIncrease); });
}

void SortingTools::ChangeContainerSorting(engine::Node& container, engine::Layer layer, int layerInc,
                                          float zPos) {
  const engine::Vec3 position = container.Position();
  container.SetPosition({position.x, position.y, zPos});
  IncreaseSortingLayer(container, layer, layerInc);
}

}  // namespace game
