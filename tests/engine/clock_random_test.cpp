#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "engine/clock.h"
#include "engine/random.h"

namespace engine {
namespace {

TEST(Clock, CanBeDrivenByATest) {
  {
    FakeClock clock(100);
    clock.Advance(1.5);
    EXPECT_EQ(Clock::Current().UtcMilliseconds(), 101500);
    clock.SetUtcSeconds(-1);
    clock.SetLocalOffset(3600);
    EXPECT_EQ(Clock::Current().UtcSeconds(), -1);
    EXPECT_EQ(Clock::Current().LocalSeconds(), 3599);
    EXPECT_DOUBLE_EQ(Clock::Current().SecondsSinceStart(), 1.5);
  }
  constexpr int64_t startOf2020 = 1577836800;
  EXPECT_GT(Clock::Current().UtcSeconds(), startOf2020) << "the system's clock must be back";
}

// Screenshots of levels, their measured difficulty, and tests of the board depend on exactly these numbers.
TEST(Random, GeneratesTheSameNumbersOnEveryMachine) {
  Random random(42);
  std::vector<int> drawn;
  for (int i = 0; i < 8; ++i) drawn.push_back(random.Range(0, 100));
  EXPECT_EQ(drawn, (std::vector<int>{74, 15, 27, 34, 3, 86, 21, 80}));

  const uint64_t state = random.State();
  const float next = random.Range(-1.0f, 1.0f);
  random.SetState(state);
  EXPECT_EQ(random.Range(-1.0f, 1.0f), next);
}

TEST(Random, StaysWithinItsRanges) {
  Random random(1);
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.Range(5, 2), 5);
  int counts[3] = {};
  for (int i = 0; i < 3000; ++i) ++counts[random.Range(-1, 2) + 1];
  for (int count : counts) EXPECT_NEAR(count, 1000, 150);
  for (int i = 0; i < 1000; ++i) {
    const int wide = random.Range(INT32_MIN, INT32_MAX);
    EXPECT_LT(wide, INT32_MAX);
    const float value = random.Value();
    EXPECT_TRUE(value >= 0 && value < 1);
  }
}

TEST(Random, ShufflesAListWithoutLosingElements) {
  Random random(1);
  std::vector<int> list(50);
  std::iota(list.begin(), list.end(), 0);
  const auto sorted = list;
  random.Shuffle(list);
  EXPECT_NE(list, sorted);
  std::sort(list.begin(), list.end());
  EXPECT_EQ(list, sorted);
}

}  // namespace
}  // namespace engine
