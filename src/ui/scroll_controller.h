// Scrolls a row of cards horizontally.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "ui/finger_drag.h"

namespace engine {
class BoxCollider;
class Node;
}  // namespace engine

namespace game {

// Horizontal counterpart of VerticalScrollController.
class ScrollController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  engine::Link<engine::BoxCollider> ScrollArea;  // the visible part of the row, in which drags have to start
  engine::Link<engine::Node> Content;

  // Sets the total width of the cards. If they all fit into the area, the row is centred and doesn't scroll.
  // `firstOffset`: distance from the left end of the row to the middle of the first card, which is the origin
  // of `Content`.
  void SetContentSize(float size, float firstOffset);
  // Scrolls until the card at `x` comes first, or as far as possible.
  void SetPos(float x);

 private:
  void HandleTouch();
  void MoveContent(float x);

  FingerDrag _drag;
  bool _scrollLock = true;
};

}  // namespace game
