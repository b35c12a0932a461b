// Slides the pages of the map under the finger.
#pragma once

#include <array>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

class ContainerManager;

// The strip follows the finger, gives way a little past its ends, and settles on a page when the finger is
// gone. It is driven by touches between the two bars, while no dialog is open.
class SwipeManager : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Whether the player can slide. Lists switch it off while they are dragged themselves. A drag under way
  // settles.
  void EnableScroll(bool enabled);

  // How far a touch goes before it is a drag; past the ends, how much the strip gives way and how far.
  float DragTreashold = 0.25f;
  float StretchFactor = 0.2f, StretchOffset = 3;
  // The heights of the two bars on a screen of the usual width.
  float OffsetTop = 1.65f, OffsetBottom = 1.82f;
  engine::Link<engine::Node> Content;    // the strip
  engine::Link<engine::Node> Highlight;  // goes along below it
  engine::Link<ContainerManager> CurrentContainerManager;

 private:
  void TouchStarted(engine::Vec2 position);
  void TouchMoved(engine::Vec2 position);
  void BeginDrag();
  void Scroll();
  float GiveWay(float movement) const;
  void Settle();

  bool _scrollEnabled = true, _touchStarted = false, _isDragging = false;
  float _dragStart = 0, _dragPosition = 0, _prevDragPosition = 0;
  float _finalPosition = 0;       // where the strip goes
  std::array<float, 2> _diffs{};  // the finger in the last frames, newest first
};

}  // namespace game
