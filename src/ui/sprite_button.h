// A button that gives way under the finger.
#pragma once

#include <vector>

#include "engine/object.h"
#include "ui/base_button.h"

namespace engine {
class Sprite;
}

namespace game {

class SpriteButton : public BaseButton {
 public:
  void OnCreated() override;
  void ButtonDown() override;
  void ButtonUp(bool validClick) override;

  // Switches it off and on; switched off, it may also turn grey.
  void DisableButton(bool changeColor);
  void EnableButton();

 private:
  void Tint(float brightness);
  std::vector<engine::Link<engine::Sprite>> _sprites;  // its own, or else all below it
};

}  // namespace game
