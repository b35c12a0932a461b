#include <gtest/gtest.h>

#include "engine/label.h"
#include "engine/loop.h"
#include "engine/template.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "ui/fading_and_floating_text.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

TEST(Toast, FloatsAndFadesAndCanBeRepeated) {
  engine::Loop loop;
  const engine::Template* kind = engine::Template::Find("Kit/toast");
  ASSERT_TRUE(kind);
  kind->Instantiate(nullptr);
  const engine::Label& text = *ToastManager::Instance()->ErrorMessage->TextItSelf;
  const auto run = [&](float seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) loop.Step();
  };
  ToastManager::Instance()->ShowErrorMessage("Coming soon!");
  EXPECT_TRUE(text.Host().Active());
  EXPECT_NEAR(text.Host().WorldPosition().y, -2.8f, 1e-4);
  run(2.2f);
  EXPECT_NEAR(text.Host().WorldPosition().y, -1.8f, 1e-4);
  EXPECT_EQ(text.Host().Scale().x, 1);
  run(0.55f);
  EXPECT_NEAR(text.Color.A, 0.25f, 0.02f);
  ToastManager::Instance()->ShowErrorMessageAtPosition("Another one", {0, 1, 0});
  EXPECT_EQ(text.Text(), "Another one");
  EXPECT_EQ(text.Color.A, 1);
  run(2.4f);
  EXPECT_TRUE(text.Host().Active());
  run(0.8f);
  EXPECT_FALSE(text.Host().Active());
  ToastManager::Instance()->ShowErrorMessage("And again");
  run(1);
  EXPECT_TRUE(text.Host().Active());
}

}  // namespace
}  // namespace game
