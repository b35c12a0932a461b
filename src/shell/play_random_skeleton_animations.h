// Idle animations of characters, such as blinking and nodding.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace game {

// Plays random animations one after another, with a short pause before each. The first one starts when the
// animator on the same node has finished its start state. AnimationWeights determines how often each of the
// AnimationNames is chosen.
class PlayRandomSkeletonAnimations : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;

  std::vector<std::string> AnimationNames;
  std::vector<int> AnimationWeights;

 private:
  int _framesLeft = 0;  // until the next animation starts; 0 while one is playing
};

}  // namespace game
