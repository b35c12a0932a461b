// Fits the parts of a button, ribbon or row to the size of its picture.
#pragma once

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

class SideBySide;

// Fits the touch box and the label to the size of the sprite on the same node, so that a template has to
// state this size only once. Touch boxes of very low sprites are higher than these.
class FitToPicture : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // The label on the picture, or a group of pictures and labels. Raise: distance of the label or group above
  // the middle of the picture, as a fraction of the picture's height. Buttons have a thick lower edge, so
  // their labels only look centred if they are raised a little.
  engine::Link<engine::Label> Text;
  engine::Link<SideBySide> Group;
  float Raise = 0.05f;
  // Total space to the left and right of the label or group, in the units of TextStyle::Size.
  float Margin = 0.35f;
};

}  // namespace game
