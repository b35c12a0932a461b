#include <gtest/gtest.h>

#include "engine/loop.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

TEST(NativeTools, ReadAnEmptyTextFromTheCloudAfterAWhile) {
  engine::Loop loop;
  EditorTessaryNativeTools device;
  std::string answers;
  device.ReadDataFromCloud("CloudUser", [&](const std::string& text) { answers += "a" + text; });
  device.ReadDataFromCloud("CloudUser", [&](const std::string& text) { answers += "b" + text; });
  for (int i = 0; i < 24; ++i) loop.Step();
  EXPECT_EQ(answers, "");
  for (int i = 0; i < 12; ++i) loop.Step();
  EXPECT_EQ(answers, "ab");
}

}  // namespace
}  // namespace game
