#include <gtest/gtest.h>

#include "engine/loop.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

TEST(NativeTools, ReadAnEmptyTextFromTheCloudAfterAWhile) {
  engine::Loop loop;
  EditorTessaryNativeTools device;
  std::string responses;
  device.ReadDataFromCloud("CloudUser", [&](const std::string& text) { responses += "(" + text + ")"; });
  device.ReadDataFromCloud("CloudUser", [&](const std::string& text) { responses += "[" + text + "]"; });
  for (int i = 0; i < 24; ++i) loop.Step();
  EXPECT_EQ(responses, "") << "a response takes half a second";
  for (int i = 0; i < 12; ++i) loop.Step();
  EXPECT_EQ(responses, "()[]");
}

}  // namespace
}  // namespace game
