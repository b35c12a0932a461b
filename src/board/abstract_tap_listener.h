// Base class of the listeners that handle taps on the board, with and without a selected booster.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"

namespace engine {
class Camera;
struct Touch;
}  // namespace engine

namespace game {

class Cell;
class Level;
class TutorialManager;

// Handles touches on the board. Ignores touches that begin on a button or a dialog, or before this listener
// becomes active. All touches are ignored while `BlockRequests` is held, while special items explode or cubes
// are shuffled, and under dialogs and loading screens. Falling pieces don't block taps.
class AbstractTapListener : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Called when a new board has been built. Releases all holds and switches to that board.
  void ResetCount(Level& level);
  // Blocks taps as long as the hold exists.
  [[nodiscard]] engine::Hold IncreaseBlockRequests() { return BlockRequests.Take(); }
  engine::HoldCounter BlockRequests{"taps"};

  // The camera that shows the board.
  engine::Link<engine::Camera> TouchCamera;
  // Lets a tutorial decide which cells can be tapped; null allows all of them.
  void RegisterTutorial(TutorialManager* tutorialManager);

  // Returns the cell at this window position, or null. Doesn't check whether something is drawn over the
  // cell: anything that covers the board has to block the listener.
  Cell* GetTouchedCell(engine::Vec2 position) const;

 protected:
  // `position`: in window pixels.
  virtual void TouchStarted(engine::Vec2 position) {}
  virtual void TouchMoved(engine::Vec2 position) {}
  virtual void TouchEnded(engine::Vec2 position) = 0;
  // Called when the touch turns out not to be a tap.
  virtual void TouchCanceled() {}
  engine::Ref<Level> _currentLevel;
  engine::Ref<TutorialManager> _tutorialManager;

 private:
  bool IsBoardTouch() const;
  void HandleTouch(const engine::Touch& touch);
  uint32_t _touchNumber = 0;  // number of the touch that this listener handles
};

// Blocks all taps on the board as long as it exists, whether or not a booster is selected.
struct InputBlocker {
  engine::Hold Taps, Boosters;
};
[[nodiscard]] InputBlocker BlockInput();

}  // namespace game
