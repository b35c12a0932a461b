// Choices with weights.
#pragma once

#include <span>

#include "engine/chance.h"

namespace game {

struct Statistics {
  // Turns weights into running sums, in place.
  static void ConvertToWeightedArray(std::span<int> weights) {
    for (size_t i = 1; i < weights.size(); ++i) weights[i] += weights[i - 1];
  }

  // The place of one of the running sums, each as likely as its weight; -1 when all weights are 0. A single
  // one needs no weight and draws nothing.
  static int GetRandomWeightedIndex(std::span<const int> sums,
                                    engine::Chance& chance = engine::Chance::Rules()) {
    if (sums.size() == 1) return 0;
    if (sums.empty() || sums.back() <= 0) return -1;
    const int drawn = chance.Range(0, sums.back());
    int index = 0;
    while (sums[size_t(index)] <= drawn) ++index;
    return index;
  }
};

}  // namespace game
