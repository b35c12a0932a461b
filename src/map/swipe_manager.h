// Lets the player swipe between the pages of the map.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace game {

class ContainerManager;

// Moves the strip of pages with the finger. The strip can be dragged a little beyond its ends, and slides to
// a page when the finger is lifted. Only reacts to touches between the top bar and the navigation bar, while
// no dialog is open.
class SwipeManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Disables swipes while the returned hold exists. A swipe that is in progress ends as if the finger had
  // been lifted.
  [[nodiscard]] engine::Hold BlockSwipes();

  engine::Link<engine::Node> Content;    // the strip
  engine::Link<engine::Node> Highlight;  // moves along with the strip, in the navigation bar
  engine::Link<ContainerManager> CurrentContainerManager;

 private:
  void TouchStarted(engine::Vec2 position);
  void TouchMoved(engine::Vec2 position);
  void FollowFinger();
  void SnapToPage();

  FingerDrag _drag;
  engine::HoldCounter _swipeBlockers{"pages of the map"};
  engine::Hold _clickBlocker;  // disables the buttons while the pages are dragged
};

}  // namespace game
