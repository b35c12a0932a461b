// Buttons, ribbons and rows of any size.
#pragma once

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

class SideBySide;

// Sits beside a sprite and gives its size to what goes with it: the box that answers to the finger, and the
// words on it. So a template states the size of a button once.
class FitToPicture : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // The words, or several things that stand side by side. They lie above the middle, because a button's face
  // is higher than its edge: by so much of its height.
  engine::Link<engine::Label> Text;
  engine::Link<SideBySide> Group;
  float Raise = 0.05f;
  // How much narrower than the picture they are, in units of the screen designs.
  float Margin = 0.35f;
};

}  // namespace game
