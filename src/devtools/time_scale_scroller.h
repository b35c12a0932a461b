// For developers: slow motion and fast motion.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class ValueSlider;

// Slider that slows down or speeds up the game. To use it in a scene, add the template Tools/time_scale.
class TimeScaleScroller : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { ResetTime(); }
  void OnDestroyed() override;

  void FastForward() { SetTimeScale(5); }
  void ResetTime() { SetTimeScale(1); }

  engine::Link<ValueSlider> Slider;
  engine::Link<engine::Label> ValueText;
  float MinVal = 0.01f, MaxVal = 1;  // at both ends of the slider

 private:
  void OnSlide();
  void SetTimeScale(float scale);
  void ApplyTimeScale(float scale);
};

// Starts the game from the beginning. Meant for a scene that contains nothing else.
struct TestSceneController : engine::Component {
  void OnStart() override;
};

}  // namespace game
