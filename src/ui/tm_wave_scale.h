// Letters that grow one after another.
#pragma once

#include "engine/component.h"
#include "engine/ease.h"

namespace game {

// On a node with a label: each letter grows out of its middle, passes its size and comes to rest on a curve.
class TM_WaveScale : public engine::Component {
 public:
  // Begins by itself whenever the node is switched on.
  bool Plays = false;
  // How high the letters rest, in the node's units, from the left end of the text (0) to the right one (1).
  engine::Curve VertexCurve2{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
  float CurveScale = 1;         // of these heights; 0 leaves the text as it is without all this
  float Duration = 0.3f;        // seconds in which a letter grows
  float Delay = 0.03f;          // seconds from one letter to the next, blanks included
  float EaseOverShoot = 6.21f;  // as that of Ease::OutBack

  // From the beginning, also while it is under way.
  void Animate();

  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  double _begin = 0;  // game time
  bool _growing = false;
};

}  // namespace game
