#include "wire/fuzz_target.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace wire {
namespace {

// Saves the seeds in the folder that tools/fuzz specifies.
void SaveSeeds(const std::filesystem::path& folder) {
  int number = 0;
  for (const std::string& seed : Seeds())
    std::ofstream(folder / ("seed_" + std::to_string(number++)), std::ios::binary) << seed;
}

TEST(WireFuzz, ReadsOrRejectsDamagedSeeds) {
  if (const char* folder = std::getenv("BRISKLET_SEEDS")) SaveSeeds(folder);
  for (const std::string& seed : Seeds()) {
    ReadAnything(seed);
    for (size_t i = 1; i < seed.size(); i += 7) {  // to damage every byte would take too long
      ReadAnything(std::string_view(seed).substr(0, i));
      std::string damaged = seed;
      damaged[i] = char(damaged[i] ^ 0b1000'0101);
      ReadAnything(damaged);
    }
  }
}

}  // namespace
}  // namespace wire
