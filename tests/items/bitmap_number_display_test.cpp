#include "items/bitmap_number_display.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/sprite.h"

namespace game {
namespace {

TEST(BitmapNumberDisplay, ShowsTheLastDigitsCentred) {
  engine::Loop loop;
  engine::Node& node = engine::Node::Make("Number");
  BitmapNumberDisplay& display = node.Add<BitmapNumberDisplay>();
  for (char digit = '0'; digit <= '9'; ++digit)
    display.Sprites.emplace_back(std::string("items/wall_2") + digit);
  for (int i = 0; i < 4; ++i)
    display.SpriteRenderers.push_back(engine::Node::Make("Digit", &node).Add<engine::Sprite>());

  const auto shown = [&] {
    std::string text;
    for (const auto& slot : display.SpriteRenderers)
      if (slot->Enabled()) text.insert(text.begin(), slot->Picture.Name().back());
    return text;
  };
  // When 42 follows 7, a hidden digit has to reappear.
  for (const auto& [number, text] :
       {std::pair{0, "0"}, {12345, "2345"}, {7, "7"}, {42, "42"}, {-5, ""}, {10000, "0000"}, {100, "100"}}) {
    display.Show(number);
    EXPECT_EQ(shown(), text);
  }
  display.Show(42);
  constexpr float shift = 0.2f, digitWidth = 0.3f;  // the shift centres a number without its first two digits
  EXPECT_FLOAT_EQ(display.SpriteRenderers[0]->Host().Position().x, -shift);
  EXPECT_FLOAT_EQ(display.SpriteRenderers[1]->Host().Position().x, -shift - digitWidth);
}

}  // namespace
}  // namespace game
