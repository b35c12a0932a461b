// Rows below one another.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Sprite;
}

namespace game {

// Spreads its child nodes from the top down over the room that there is, each as high as the pictures on it.
// Those that are switched off take no place, so a dialog can add and hide rows without moving the others.
class Stack : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override { Arrange(); }

  // What they lie on; its lower edge goes up by the height that the rows leave free. None: nothing does.
  engine::Link<engine::Sprite> Sheet;
  float Height = 3;
  float Gap = 0.3f;  // between two rows at most

 private:
  void Arrange();
  void FitSheet(float free) const;

  float _sheetHeight = 0, _sheetY = 0;  // when nothing is free
};

}  // namespace game
