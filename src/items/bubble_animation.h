// The flight of a bubble into its cell.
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

// A bubble that flies from a fish to a cell reserved for it. Comes from a pool. Soap uses the subclass
// SoapBubbleAnimation.
class BubbleAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Throws the bubble, to the left of the fish if `toLeft` is true, otherwise to the right. Calls `onThrown`
  // when the bubble leaves the fish. On arrival, the cell `to` gets the bubble.
  void Prepare(const Cell& from, Cell& to, bool toLeft, std::function<void()> onThrown);
  // Called when the bubble has arrived. Returns the animation of its sprite in the cell.
  virtual engine::Tween ShowBubble(engine::Sprite& bubble);

  // Returns a point on a quadratic Bézier curve; `t` goes from 0 to 1.
  static engine::Vec3 GetBezierPosition(engine::Vec3 from, engine::Vec3 control, engine::Vec3 to, float t);

  // The bubble, which wobbles, and its parent, which flies.
  engine::Link<engine::Node> Bubble, BubbleContainer;

 private:
  void AddMovement(engine::Sequence& flight, engine::Vec3 start, engine::Vec3 end, bool toLeft);
  void Arrive(Cell* target, engine::Vec3 position);
};

}  // namespace game
