// Slow motion and fast motion, for developers.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class ValueSlider;

// Lies in any scene to which the template Tools/time_scale was added.
class TimeScaleScroller : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { ResetTime(); }
  void OnDestroyed() override;

  void FastForward() { SetTime(5); }
  void ResetTime() { SetTime(1); }

  engine::Link<ValueSlider> Slider;
  engine::Link<engine::Label> ValueText;
  float MinVal = 0.01f, MaxVal = 1;  // at both ends of the slider

 private:
  void OnSlide();
  void SetTime(float scale);
  void Show(float scale);
};

// A scene with nothing else in it begins the game as if it were started.
struct TestSceneController : engine::Component {
  void OnStart() override;
};

}  // namespace game
