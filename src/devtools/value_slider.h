// For developers: a slider that selects a level or changes the speed of the game.
#pragma once

#include "engine/component.h"
#include "engine/fields.h"
#include "engine/node.h"

namespace engine {
struct Touch;
}

namespace game {

// A slider: a knob that can be dragged along a bar. The component is attached to the bar, and a drag has to
// begin within the bar's box.
class ValueSlider : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Returns the position of the knob on the bar, from 0 (left end) to 1 (right end).
  float Value() const;
  void SetValue(float value);

  engine::Link<engine::Node> Knob;
  float Left = -2.3f, Right = 2.3f;  // positions of the knob at both ends
  engine::Action OnChange;           // called when the knob is dragged

 private:
  void BeginTouch(const engine::Touch& touch, engine::Vec2 worldPosition);
  void MoveTouch(const engine::Touch& touch, engine::Vec2 worldPosition);
  void Drag(float fingerX);

  bool _isTouched = false, _isDragging = false;
  float _touchStartX = 0;  // in pixels
  float _lastFingerX = 0;
};

}  // namespace game
