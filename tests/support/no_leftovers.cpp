// Resets all PerRun values after each test, so that every test starts as if in a new process.
#include <gtest/gtest.h>

#include "engine/per_run.h"

namespace support {
namespace {

class PerRunReset : public testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override { engine::ResetPerRun(); }
};

const bool resetting = (testing::UnitTest::GetInstance()->listeners().Append(new PerRunReset), true);

}  // namespace
}  // namespace support
