// Keeps a character alive.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace game {

// Lies beside an animator. Whenever that has played a state to its end, another one follows by chance, each
// as often as its weight says. The animator's own start state comes first.
class PlayRandomSkeletonAnimations : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;

  std::vector<std::string> AnimationNames;
  std::vector<int> AnimationWeights;

 private:
  int _framesLeft = 0;  // until the next one begins; 0: one is playing
};

}  // namespace game
