// Moves the picture of a falling piece through the cells that the piece has been sent to.
#pragma once

#include <cstdint>
#include <deque>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"

namespace game {

class Cell;
class Item;

// Sits on the piece's node from its first fall on, and runs while the piece falls. Heights and speeds are in
// world units and seconds.
class FallAnimation : public engine::Component {
 public:
  static constexpr float StartSpeed = 6, MaxCrashSpeed = 30, Acceleration = 40;

  void OnFrame() override;

  // Sends the piece to one more cell. A fall that runs goes on there after the cells before it.
  void AppendFallTo(Cell& target);
  // Puts the piece at the place that it is falling to now, and ends the fall.
  void Cancel();
  // Ends the fall where it is, because the piece is removed.
  void CleanMe();

 private:
  enum class FallState { NotStarted, StartFalling, Falling, Completed, Destroyed };
  Item& CurrentItem() const;
  void Begin();
  void NextTarget();
  void Fall();
  void Land();

  FallState _state = FallState::Destroyed;
  std::deque<engine::Vec3> _routes;  // places that it still has to reach
  engine::Vec3 _currentTarget{0, 0, 0};
  float _currentSpeed = 0;
  uint64_t _begun = 0;  // frame in which the fall was started: it moves from the next one on
  engine::Hold _fall;
  mutable engine::Link<Item> _currentItem;
};

}  // namespace game
