// Arranges rows one below the other.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Sprite;
}

namespace game {

// Spreads its child nodes from top to bottom over the available height. Each row is as tall as its tallest
// picture. Inactive children take up no space, so a dialog can show and hide rows without having to move the
// others.
class Stack : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override { Arrange(); }

  // Background of the rows. If the rows don't need the full height, its lower edge moves up. May be null.
  engine::Link<engine::Sprite> Sheet;
  float Height = 3;
  float Gap = 0.3f;  // maximum distance between two rows

 private:
  void Arrange();
  void FitSheet(float unusedHeight) const;

  float _sheetHeight = 0, _sheetY = 0;  // original height and y position of Sheet
};

}  // namespace game
