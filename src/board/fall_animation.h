// Animates a falling piece through all the cells on its way.
#pragma once

#include <cstdint>
#include <deque>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"

namespace game {

class Cell;
class Item;

// Moves a falling piece. Added to the piece's node at its first fall, and enabled only while the piece falls.
// Distances are in world units, times in seconds.
class FallAnimation : public engine::Component {
 public:
  static constexpr float StartSpeed = 6, MaxCrashSpeed = 30, Acceleration = 40;

  void OnFrame() override;

  // Makes the piece fall to `target`. If it is already falling, it first passes its earlier targets.
  void AppendFallTo(Cell& target);
  // Ends the fall immediately, at the piece's current target.
  void Cancel();
  // Ends the fall without moving the piece. Called when the piece has landed or is being removed.
  void CleanMe();

 private:
  enum class FallState { NotStarted, StartFalling, Falling, Completed, Destroyed };
  Item& CurrentItem() const;
  void Begin();
  void SelectNextTarget();
  void Fall();
  void Land();

  FallState _state = FallState::Destroyed;
  std::deque<engine::Vec3> _routes;  // targets still to be reached
  engine::Vec3 _currentTarget{0, 0, 0};
  float _currentSpeed = 0;
  uint64_t _startFrame = 0;  // frame in which the fall started; OnFrame skips this frame
  engine::Hold _fall;
  mutable engine::Link<Item> _currentItem;
};

}  // namespace game
