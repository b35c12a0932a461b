// Weighted random choices.
#pragma once

#include <span>

#include "engine/random.h"

namespace game {

struct Statistics {
  // Turns weights into running sums, in place.
  static void ConvertToWeightedArray(std::span<int> weights) {
    for (size_t i = 1; i < weights.size(); ++i) weights[i] += weights[i - 1];
  }

  // Returns a random index into the running sums, according to the weights; -1 if all weights are 0. A single
  // entry is always chosen, without drawing a random number.
  static int GetRandomWeightedIndex(std::span<const int> sums,
                                    engine::Random& random = engine::Random::Gameplay()) {
    if (sums.size() == 1) return 0;
    if (sums.empty() || sums.back() <= 0) return -1;
    const int picked = random.Range(0, sums.back());
    int index = 0;
    while (sums[size_t(index)] <= picked) ++index;
    return index;
  }
};

}  // namespace game
