// A strip that moves from side to side under the finger.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "shell/finger_drag.h"

namespace engine {
class Box;
}

namespace game {

// What VerticalScrollController is for lists, for a row: its content begins at the left and moves there.
class HorizontalScrollController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // The width of the content; shows its beginning.
  void SetContentSize(float width);

  engine::Link<engine::Box> ScrollArea;
  engine::Link<engine::Node> Content;

 private:
  void HandleTouch();
  void MoveContent(float x);

  FingerDrag _drag;
  float _throwForce = 0;
};

}  // namespace game
