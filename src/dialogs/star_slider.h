// The shine that moves across an earned star from time to time.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {
class Mesh;
}

namespace game {

// Draws the shine on a star. Attached to the node of a mesh in front of the star's picture.
class StarSlider : public engine::Component {
 public:
  void OnFrame() override;

  // Starts the shine animation. `order`: index of the star. Each star starts half a second after the previous
  // one.
  void Play(int order);

 private:
  void Show(float location);

  float _shineLocation = 1;
  double _startsAt = 0;  // game time; 0: not started
};

}  // namespace game
