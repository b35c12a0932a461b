// The animated message that ToastManager shows.
#pragma once

#include "engine/component.h"
#include "engine/label.h"
#include "engine/math.h"
#include "engine/sprite.h"
#include "engine/tween.h"

namespace game {

// A message that rises and fades whenever its node is activated. Afterwards, the node is deactivated.
class FadingAndFloatingText : public engine::Component {
 public:
  engine::Link<engine::Label> TextItSelf;
  engine::Link<engine::Sprite> Plate;  // background, sized to fit the text; may be null

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override { Animate(); }

  // Sets the world position where the next message appears. If the message would hide the button that was
  // tapped last, it appears above that button instead.
  void SetPosition(engine::Vec3 position) { _origin = position; }
  // Starts the animation, or restarts it if it is playing.
  void DoAnimation();

 private:
  void Animate();
  engine::Vec2 MessageSize() const;
  engine::Vec3 StartPosition(engine::Vec2 size) const;

  engine::Vec3 _origin{0, 0, 0};
  engine::Tween _sequence;
};

}  // namespace game
