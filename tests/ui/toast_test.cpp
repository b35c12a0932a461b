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

// A message rises by one unit in 2 seconds. After 2.5 seconds, it fades within half a second.
TEST(Toast, FloatsAndFadesAndCanBeRepeated) {
  engine::Loop loop;
  const engine::Template* kind = engine::Template::Find("Kit/toast");
  ASSERT_TRUE(kind);
  kind->Instantiate(nullptr);
  const engine::Label& text = *ToastManager::Instance()->ErrorMessage->TextItSelf;
  const auto run = [&](float seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) loop.Step();
  };
  ToastManager::ShowErrorMessage("Coming soon!");
  EXPECT_TRUE(text.Host().Active());
  constexpr float startY = -2.8f;  // below the middle of the screen
  EXPECT_NEAR(text.Host().WorldPosition().y, startY, 1e-4);
  run(2.2f);
  EXPECT_NEAR(text.Host().WorldPosition().y, startY + 1, 1e-4);
  EXPECT_EQ(text.Host().Scale().x, 1);
  run(0.55f);
  EXPECT_NEAR(text.Color.A, 0.25f, 0.02f);  // halfway through the fade, which slows down

  ToastManager::ShowErrorMessageAtPosition("Another one", {0, 1, 0});
  EXPECT_EQ(text.Text(), "Another one");
  EXPECT_EQ(text.Color.A, 1);
  run(2.4f);
  EXPECT_TRUE(text.Host().Active()) << "the second message must stay as long as the first";
  run(0.8f);
  EXPECT_FALSE(text.Host().Active());

  ToastManager::ShowErrorMessage("And again");
  run(1);
  EXPECT_TRUE(text.Host().Active());

  ToastManager::ShowTerm("Message_PurchaseUnanswered");
  run(4.4f);
  EXPECT_EQ(text.Color.A, 1) << "there must be enough time to read a long message";
  run(0.8f);
  EXPECT_FALSE(text.Host().Active());
}

}  // namespace
}  // namespace game
