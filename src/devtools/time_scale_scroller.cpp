#include "devtools/time_scale_scroller.h"

#include <cmath>

#include "devtools/value_slider.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/loop.h"

namespace game {
namespace {
const engine::Register<TimeScaleScroller> registered{"TimeScaleScroller"};
const engine::Register<TestSceneController> registeredBridge{"TestSceneController"};
}  // namespace

void TimeScaleScroller::Describe(engine::Fields& fields) {
  fields("Slider", Slider);
  fields("ValueText", ValueText);
  fields("MinVal", MinVal);
  fields("MaxVal", MaxVal);
  fields.Action("OnSlide", [this] { OnSlide(); });
  fields.Action("FastForward", [this] { FastForward(); });
  fields.Action("ResetTime", [this] { ResetTime(); });
}

void TimeScaleScroller::OnDestroyed() { engine::Loop::Instance()->TimeScale = 1; }

void TimeScaleScroller::OnSlide() {
  ApplyTimeScale(MinVal + std::floor(Slider->Value() * (MaxVal - MinVal) * 1000) / 1000);
}

void TimeScaleScroller::SetTimeScale(float scale) {
  Slider->SetValue(1);
  ApplyTimeScale(scale);
}

void TimeScaleScroller::ApplyTimeScale(float scale) {
  engine::Loop::Instance()->TimeScale = scale;
  ValueText->SetText(engine::Format("{0}", scale));
}

void TestSceneController::OnStart() { engine::Loop::Instance()->LoadScene("InitialScene"); }

}  // namespace game
