// Drawing order of everything on the board.
#pragma once

#include "engine/node.h"

namespace game {

// Position in the drawing order: a layer and the order within the layer.
struct Sorting {
  engine::Layer LayerId = engine::Layer::Default;
  int Order = 0;
  bool operator==(const Sorting&) const = default;
  // Returns a position in the same layer, `orders` steps further in front.
  Sorting Above(int orders) const { return {LayerId, Order + orders}; }

  // Get and set the drawing order of a node. Its children keep theirs.
  static Sorting Of(const engine::Node& node) { return {node.Layer, node.Order}; }
  void ApplyTo(engine::Node& node) const {
    node.Layer = LayerId;
    node.Order = Order;
  }
};

// Fixed positions in the drawing order.
enum class DefinedSorting { DiscoBallExplode, PlayDuckSorting, Collecting, Borders, Bubbles, Items, Scores };

constexpr Sorting GetSorting(DefinedSorting sorting) {
  using enum engine::Layer;
  constexpr Sorting sortings[] = {{Mechanics, 1650}, {Mechanics, 2650}, {UI, 40}, {Mechanics, 5},
                                  {Mechanics, 1500}, {Mechanics, 0},    {UI, 50}};
  return sortings[int(sorting)];
}

// Returns the drawing order of a piece in row `y`. Each row is drawn over the one below it.
constexpr Sorting GetItemSorting(int y) { return {engine::Layer::Mechanics, 300 + 100 * y}; }

}  // namespace game
