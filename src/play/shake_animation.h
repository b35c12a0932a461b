// Makes anything tremble for a while.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"

namespace game {

// Sits on a node while it trembles. A second shake goes on from the place where the node belongs.
class ShakeAnimation : public engine::Component {
 public:
  enum class Direction { XY, X, Y };

  // Up to `min` to the left and below, and `max` to the right and above.
  static ShakeAnimation& Shake(engine::Node& node, float seconds, float min, float max, Direction direction);
  // For this frame the node lies where it belongs, whether it trembles or not: for whoever measures.
  static void PutInPlace(engine::Node& node);
  // Where it was put now is where the node belongs, should it tremble.
  static void StayHere(engine::Node& node);
  // It is back in its place.
  bool IsShakedCompleted = false;

  void OnFrame() override;

 private:
  engine::Vec3 _localPos{0, 0, 0};
  float _secondsLeft = 0;
  float _min = 0, _max = 0;
  Direction _direction = Direction::XY;
};

}  // namespace game
