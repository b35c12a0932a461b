// How a bubble comes into its cell.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/tween.h"

namespace engine {
class Sprite;
}

namespace game {

class Cell;

// A bubble on its way from a fish to a cell that is reserved for it. Comes from a pool; soap has one of its
// own.
class BubbleAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Throws it: to the right of the fish for direction 0, to the left for 1. `thrown` is told when it leaves
  // the fish; when it arrives, its cell takes it.
  void Prepare(const Cell& from, Cell& to, int direction, std::function<void()> thrown);
  // The bubble has arrived and is shown: gives the movement of its picture in the cell.
  virtual engine::Tween ShowBubble(engine::Sprite& bubble);

  // A point of the curve that a control point bends; t goes from 0 to 1.
  static engine::Vec3 GetBezierPosition(engine::Vec3 from, engine::Vec3 control, engine::Vec3 to, float t);

  // The bubble, which wobbles, and what carries it.
  engine::Link<engine::Node> Bubble, BubbleContainer;
};

}  // namespace game
