// Simulates a player's finger and the back key.
#pragma once

#include "engine/camera.h"
#include "engine/loop.h"
#include "engine/touch.h"

namespace support {

// Simulates touches at world positions. The rearmost camera converts them to screen positions. Each touch
// event advances the game by one step, so Tap takes two steps. Needs an engine::Loop. Create only one Finger
// per test, because it also updates the input state in each frame.
class Finger {
 public:
  Finger() {
    _subscription =
        engine::Loop::Instance()->BeforeFrame.Subscribe([] { engine::Input::Instance().BeginFrame(); });
  }
  ~Finger() { engine::Loop::Instance()->BeforeFrame.Unsubscribe(_subscription); }
  Finger(const Finger&) = delete;
  Finger& operator=(const Finger&) = delete;

  void Down(engine::Vec2 world) { Report(engine::TouchPhase::Began, world); }
  void Move(engine::Vec2 world) { Report(engine::TouchPhase::Moved, world); }
  void Up(engine::Vec2 world) { Report(engine::TouchPhase::Ended, world); }
  void Tap(engine::Vec2 world) {
    Down(world);
    Up(world);
  }
  // Cancels the touch, as the system may do.
  void Cancel() {
    engine::Input::Instance().Cancel();
    engine::Loop::Instance()->Step();
  }
  void Back() {
    engine::Input::Instance().ReportBack();
    engine::Loop::Instance()->Step();
  }

 private:
  void Report(engine::TouchPhase phase, engine::Vec2 world) {
    const engine::Camera& camera = *engine::Camera::FromBackToFront().front();
    engine::Input::Instance().ReportTouch(1, phase, camera.ToScreen(world));
    engine::Loop::Instance()->Step();
  }
  uint64_t _subscription;
};

}  // namespace support
