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

// The strip of pages follows the finger, can be dragged a little beyond its ends, and settles on a page when
// the finger is lifted. Reacts to touches between the two bars while no dialog is open.
class SwipeManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Keeps the player from swiping while the returned hold exists. For example, lists take one while they are
  // dragged. A swipe in progress settles immediately.
  [[nodiscard]] engine::Hold BlockSwipes();

  engine::Link<engine::Node> Content;    // the strip
  engine::Link<engine::Node> Highlight;  // moves along with the strip, on the bar below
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
