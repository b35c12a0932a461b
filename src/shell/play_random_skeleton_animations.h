// Plays the animations of a character at random.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace game {

// Plays the animations in AnimationNames in random order, after the start state of the animator on the same
// node. AnimationWeights determines how often each one is chosen.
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
