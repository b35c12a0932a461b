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

  // Returns a random index, chosen by weight; -1 if all weights are 0. `sums`: running sums of the weights.
  // If there is only one entry, returns 0 without using up a random number.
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
