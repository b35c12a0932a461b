// Text animation in which the letters grow one after another.
#pragma once

#include "engine/component.h"
#include "engine/ease.h"

namespace game {

// Animates the label on the same node. Each letter grows from its centre, overshoots, and then settles at its
// full size. The baseline of the text can be straight or wavy.
class TM_WaveScale : public engine::Component {
 public:
  // Whether the animation starts whenever the node is activated.
  bool Plays = false;
  // Height of the baseline, in the node's units. On the curve's x axis, 0 is the left end of the text, and 1
  // is its right end.
  engine::Curve VertexCurve2{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
  float CurveScale = 1;         // factor for VertexCurve2; 0: the baseline is straight
  float Duration = 0.3f;        // seconds that a letter takes to grow
  float Delay = 0.03f;          // seconds from one letter to the next, spaces included
  float EaseOverShoot = 6.21f;  // as for Ease::OutBack

  // Starts the animation, or restarts it if it is playing.
  void Animate();

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  // `x`: position in the text, from 0 at its left end to 1 at its right end.
  float BaselineHeight(float x) const;
  float BaselineAngle(float x, float textWidth) const;

  double _startedAt = 0;  // game time
  bool _isGrowing = false;
};

}  // namespace game
