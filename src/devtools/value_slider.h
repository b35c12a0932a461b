// A slider for the developers' scenes.
#pragma once

#include "engine/component.h"
#include "engine/fields.h"
#include "engine/node.h"

namespace game {

// A slider: a knob that can be dragged along a bar. The component is attached to the bar, and a drag has to
// begin within the bar's box.
class ValueSlider : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Returns the position of the knob between its ends, from 0 to 1.
  float Value() const;
  void SetValue(float value);

  engine::Link<engine::Node> Knob;
  float Left = -2.3f, Right = 2.3f;  // positions of the knob at both ends
  bool Enabled = true;               // whether the knob can be dragged
  engine::Action OnChange;           // called when the knob is dragged

 private:
  void Drag(float fingerX);

  bool _isTouched = false, _isDragging = false;
  float _touchStartX = 0;  // in pixels
  float _lastFingerX = 0;
};

}  // namespace game
