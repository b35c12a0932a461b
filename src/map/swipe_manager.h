// Slides the pages of the map under the finger.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace game {

class ContainerManager;

// The strip follows the finger, gives way a little past its ends, and settles on a page when the finger is
// gone. It is driven by touches between the two bars, while no dialog is open.
class SwipeManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // While somebody keeps such a hold, the player can't slide: lists take one while they are dragged
  // themselves. A drag under way settles.
  [[nodiscard]] engine::Hold HoldPages();

  engine::Link<engine::Node> Content;    // the strip
  engine::Link<engine::Node> Highlight;  // goes along below it
  engine::Link<ContainerManager> CurrentContainerManager;

 private:
  void TouchStarted(engine::Vec2 position);
  void TouchMoved(engine::Vec2 position);
  void Scroll();
  void Settle();

  FingerDrag _drag;
  engine::HoldCounter _held{"pages of the map"};
  engine::Hold _buttons;  // they rest while the pages are dragged
};

}  // namespace game
