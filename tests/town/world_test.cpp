// What the town remembers from one start to the next.
#include "town/world.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"

namespace town {
namespace {

// A damaged file costs the town, and no start.
TEST(World, GoesOnFromItsFileOrIsFoundedAnew) {
  const engine::HandClock clock;
  engine::MemoryFiles files;
  const auto live = [] {
    World world;
    return world.AddPlayer().Id;
  };
  const int64_t first = live();
  EXPECT_TRUE(World().Find(first));
  const std::string whole = *files.Read(files.DataFolder() / "town");
  std::string changed = whole;
  changed[whole.size() / 2] ^= 1;
  for (const std::string& damaged : {std::string(), whole.substr(0, whole.size() - 9), changed}) {
    engine::Files::Current().Write(files.DataFolder() / "town", damaged);
    World world;
    EXPECT_FALSE(world.Find(first));
    EXPECT_GT(world.Residents().size(), 30u);
  }
}

}  // namespace
}  // namespace town
