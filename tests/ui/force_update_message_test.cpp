#include "ui/force_update_message.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/node.h"
#include "engine/template.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

TEST(ForceUpdateMessage, CoversTheScreenUntilItIsCancelled) {
  engine::Loop loop;
  const EditorTessaryNativeTools device;
  ShowForceUpdateMessage();
  CancelForceUpdateMessage();
  const engine::Node& overlay = engine::Template::Find("Kit/dialogs")->Instantiate();  // shows the message
  for (int i = 0; i < 6; ++i) loop.Step();
  EXPECT_FALSE(IsBlockedByForceUpdate()) << "the message was cancelled before it could appear";
  for (int i = 0; i < 2; ++i) ShowForceUpdateMessage();
  EXPECT_TRUE(IsBlockedByForceUpdate());
  EXPECT_EQ(overlay.Layer, engine::Layer::LoadingScreen) << "nothing may be in front of the message";
  CancelForceUpdateMessage();
  EXPECT_FALSE(IsBlockedByForceUpdate());
  EXPECT_EQ(overlay.Layer, engine::Layer::Dialogs);
}

}  // namespace
}  // namespace game
