// Plays the animations of a character at random.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace game {

// Plays random animations of the animator on the same node. Whenever one has ended, starts one of
// AnimationNames, chosen according to AnimationWeights. The first animation is the animator's own start
// state.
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
