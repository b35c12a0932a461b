#include "support/expect_failures.h"

#include <gtest/gtest.h>

#include "engine/guard.h"

namespace support {
namespace {

std::optional<int> expected;

class FailureWatch : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    expected = 0;
    _before = engine::ReportedFailureCount();
  }
  void OnTestEnd(const testing::TestInfo&) override {
    const int reported = engine::ReportedFailureCount() - _before;
    if (expected)
      EXPECT_EQ(reported, *expected) << "failures were reported, see the log above";
    else
      EXPECT_GT(reported, 0);
  }
  int _before = 0;
};

const bool watching = (testing::UnitTest::GetInstance()->listeners().Append(new FailureWatch), true);

}  // namespace

void ExpectFailures(std::optional<int> count) { expected = count; }

}  // namespace support
