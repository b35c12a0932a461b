// A message that rises and fades.
#pragma once

#include "engine/component.h"
#include "engine/label.h"
#include "engine/math.h"
#include "engine/sprite.h"
#include "engine/tween.h"

namespace game {

// Runs each time its node is switched on, and switches it off at the end.
class FadingAndFloatingText : public engine::Component {
 public:
  engine::Link<engine::Label> TextItSelf;
  engine::Link<engine::Sprite> Plate;  // behind the text and as big as it needs; may be none

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;

  // Where the next run begins, in the world; higher where it would hide the button that was tapped last,
  // which it mostly speaks about.
  void SetPosition(engine::Vec3 position) { _origin = position; }
  // Shows the text from the beginning, also while it is under way.
  void DoAnimation();

 private:
  engine::Vec3 Begin(engine::Vec2 size) const;

  engine::Vec3 _origin{0, 0, 0};
  engine::Tween _sequence;
};

}  // namespace game
