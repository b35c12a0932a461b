// Component that shakes a node, for example a panel after a heavy hit.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace game {

// Shakes a node. Attached to the node until it has come to rest. If the node is shaken again, it still
// returns to its original position.
class ShakeAnimation : public engine::Component {
 public:
  enum class Direction { XY, X, Y };

  // Shakes the node. `maxBackward`: greatest distance to the left and down. `maxForward`: greatest distance
  // to the right and up.
  static ShakeAnimation& Shake(engine::Node& node, float seconds, float maxBackward, float maxForward,
                               Direction direction);
  // Puts a shaking node into its normal position for this frame, so that positions can be measured.
  static void ResetPosition(engine::Node& node);
  // Called when the node has been moved. If the node is shaking, it comes to rest at the new position.
  static void UpdateRestPosition(engine::Node& node);
  // Whether the node has returned to its normal position.
  bool IsShakedCompleted = false;
  // Waits until the node has returned to its normal position: co_await ShakeAnimation::WaitFor(shake);
  static engine::Wait WaitFor(engine::Ref<ShakeAnimation> shake);

  void OnFrame() override;

 private:
  void MoveRandomly();
  void ReturnToRest();

  engine::Vec3 _restPosition{0, 0, 0};
  float _secondsLeft = 0;
  float _maxBackward = 0, _maxForward = 0;
  Direction _direction = Direction::XY;
};

}  // namespace game
