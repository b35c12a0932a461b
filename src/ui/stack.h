// Rows below one another.
#pragma once

#include "engine/component.h"

namespace game {

// Spreads its child nodes from the top down over the room that there is, each as high as the pictures on it.
// Those that are switched off take no place, so a dialog can add and hide rows without moving the others.
class Stack : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Arrange(); }
  void OnFrame() override { Arrange(); }

  float Height = 3;
  float Gap = 0.3f;  // between two rows at most

 private:
  void Arrange();
};

}  // namespace game
