// A row of cards that moves from side to side under the finger.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace engine {
class Box;
class Node;
}  // namespace engine

namespace game {

// Moves the content within the area, as VerticalScrollController does up and down.
class ScrollController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<engine::Box> ScrollArea;  // what is seen of the row, and where touches begin
  engine::Link<engine::Node> Content;

  // The width of all cards; the content's own place is the middle of the first one, `firstOffset` behind its
  // left edge. A row that fits stands still in the middle.
  void SetContentSize(float size, float firstOffset);
  // Shows the card at that place first, as far as the range allows.
  void SetPos(float x);

 private:
  void HandleTouch();
  void MoveContent(float x);

  FingerDrag _drag;
  bool _scrollLock = true;
};

}  // namespace game
