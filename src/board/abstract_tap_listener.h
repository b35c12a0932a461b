// What the two listeners for taps on the board share.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"

namespace engine {
class Camera;
}

namespace game {

class Cell;
class Level;
class TutorialManager;

// Reads the first touch in each frame, if it began on the board: not on a button or a dialog, nor while the
// other listener was at work. Nothing is read while somebody holds the listener back, while special items or
// a shuffle are at work, and under dialogs and loading screens. Falls hold back no tap.
class AbstractTapListener : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // A new attempt: forgets all holds and listens on the new board.
  void ResetCount(Level& level);
  // No tap is read while a hold is kept.
  [[nodiscard]] engine::Hold IncreaseBlockRequests() { return BlockRequests.Take(); }
  engine::HoldCounter BlockRequests{"taps"};

  // Sees the board.
  engine::Link<engine::Camera> TouchCamera;
  // A tutorial decides which cells can be tapped; none: all.
  void RegisterTutorial(TutorialManager* tutorialManager);

  // The cell at that place of the window, or none. Whatever lies over the board doesn't hide it: who covers
  // the board holds the listener back.
  Cell* GetTouchedCell(engine::Vec2 position) const;

 protected:
  // `position` is in pixels of the window.
  virtual void TouchStarted(engine::Vec2 position) {}
  virtual void TouchMoved(engine::Vec2 position) {}
  virtual void TouchEnded(engine::Vec2 position) = 0;
  // It was no tap after all.
  virtual void TouchCanceled() {}
  engine::Ref<Level> _currentLevel;
  engine::Ref<TutorialManager> _tutorialManager;

 private:
  bool IsOwnTouch();
  uint32_t _touch = 0;  // the number of the last one that began here
};

}  // namespace game
