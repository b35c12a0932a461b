// Fits the parts of a button, ribbon or row to the size of its picture.
#pragma once

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

class SideBySide;

// Attached to the node of a sprite and applies the sprite's size to the touch box on the same node and to the
// text. So a template states the size of a button only once.
class FitToPicture : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // The text, or a group of pictures and texts. `Raise`: how far it sits above the middle of the picture, as
  // a fraction of the picture's height. The picture of a button includes its lower edge, so the middle of its
  // face is higher.
  engine::Link<engine::Label> Text;
  engine::Link<SideBySide> Group;
  float Raise = 0.05f;
  // How much narrower than the picture the text or group is, in units of the screen designs.
  float Margin = 0.35f;
};

}  // namespace game
