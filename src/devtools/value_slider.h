// A knob on a bar that a finger drags.
#pragma once

#include "engine/component.h"
#include "engine/fields.h"
#include "engine/node.h"

namespace game {

// Sits on the bar, whose box is where a touch begins. The knob moves as far as the finger does.
class ValueSlider : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Where the knob stands between its ends: 0 to 1.
  float Value() const;
  void SetValue(float value);

  engine::Link<engine::Node> Knob;
  float Left = -2.3f, Right = 2.3f;  // the knob's place at both ends
  bool Enabled = true;               // the finger may move it
  engine::Action OnChange;           // the finger has moved it

 private:
  void Drag(float finger);

  bool _touched = false, _dragging = false;
  float _start = 0;  // of the touch, in pixels
  float _finger = 0;
};

}  // namespace game
