#include "ui/tm_wave_scale.h"

#include <cmath>

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/loop.h"

namespace game {
namespace {
const engine::Register<TM_WaveScale> registered{"TM_WaveScale"};
}

void TM_WaveScale::Describe(engine::Fields& fields) {
  fields("Plays", Plays);
  fields("VertexCurve2", VertexCurve2);
  fields("CurveScale", CurveScale);
  fields("Duration", Duration);
  fields("Delay", Delay);
  fields("EaseOverShoot", EaseOverShoot);
  fields.Action("Animate", [this] { Animate(); });
}

void TM_WaveScale::OnEnabled() {
  if (Plays) Animate();
}

void TM_WaveScale::Animate() {
  _startedAt = engine::Loop::Instance()->Now();
  _isGrowing = true;
  OnLateFrame();
}

// Animates the letters. Measures the text in every frame, because it may have changed.
void TM_WaveScale::OnLateFrame() {
  if (!_isGrowing) return;
  engine::Label& label = *Host().Get<engine::Label>();
  label.Poses.resize(label.Layout().Positions.size());
  const auto height = [this](float x) { return VertexCurve2(x) * CurveScale; };
  const float time = float(engine::Loop::Instance()->Now() - _startedAt), width = label.TextWidth();
  float age = time / Duration;  // after the loop: age of the last letter, which is fully grown at 1
  for (size_t i = 0; i < label.Poses.size(); ++i) {
    constexpr float step = 0.0001f;
    const float x = label.RelativeLetterPosition(i), rise = height(x + step) - height(x);
    age = (time - float(i) * Delay) / Duration;
    label.Poses[i] = {{0, height(x)},
                      engine::Eased(engine::Ease::OutBack, age, EaseOverShoot),
                      std::atan2(rise, step * width) / engine::DegreesToRadians};
  }
  _isGrowing = age < 1;
  if (!_isGrowing && CurveScale == 0) label.Poses.clear();
}

}  // namespace game
