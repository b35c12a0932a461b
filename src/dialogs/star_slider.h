// The shine that runs over a won star now and then.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {
class Mesh;
}

namespace game {

// Lies over the picture of a star, beside the mesh that shows the shine.
class StarSlider : public engine::Component {
 public:
  void OnFrame() override;

  // Stars begin half a second after one another, in this order.
  void Play(int order);

 private:
  void Show(float location);

  float _shineLocation = 1;
  double _begins = 0;  // 0: not at all
};

}  // namespace game
