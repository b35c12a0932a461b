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
  const float time = float(engine::Loop::Instance()->Now() - _startedAt), width = label.TextWidth();
  float progress = time / Duration;  // of the current letter, which is fully grown at 1
  for (size_t i = 0; i < label.Poses.size(); ++i) {
    const float x = label.RelativeLetterPosition(i);
    progress = (time - float(i) * Delay) / Duration;
    const float scale = engine::Eased(engine::Ease::OutBack, progress, EaseOverShoot);
    label.Poses[i] = {{0, BaselineHeight(x)}, scale, BaselineAngle(x, width)};
  }
  _isGrowing = progress < 1;  // the last letter is the last one to grow
  if (!_isGrowing && CurveScale == 0) label.Poses.clear();
}

float TM_WaveScale::BaselineHeight(float x) const { return VertexCurve2(x) * CurveScale; }

// Returns the slope of the baseline in degrees.
float TM_WaveScale::BaselineAngle(float x, float textWidth) const {
  constexpr float step = 0.0001f;
  const float rise = BaselineHeight(x + step) - BaselineHeight(x);
  return std::atan2(rise, step * textWidth) / engine::DegreesToRadians;
}

}  // namespace game
