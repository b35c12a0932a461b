// A button that shrinks while it is pressed.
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

  // Disable and enable the button. `changeColor`: also darkens it.
  void DisableButton(bool changeColor);
  void EnableButton();

 private:
  void SetBrightness(float brightness);
  // The sprite on the button's own node. If there is none, all sprites below the node.
  std::vector<engine::Link<engine::Sprite>> _sprites;
};

}  // namespace game
