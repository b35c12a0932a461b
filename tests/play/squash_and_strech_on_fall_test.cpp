#include "play/squash_and_strech_on_fall.h"

#include <gtest/gtest.h>

#include "engine/loop.h"
#include "engine/node.h"

namespace game {
namespace {

TEST(SquashAndStrechOnFall, ResetsThePicturesIfAPieceLeavesDuringItsHop) {
  engine::Loop loop;
  engine::Node& pictures = engine::Node::Make("Visuals");
  pictures.Add<SquashAndStrechOnFall>().EndFall(20);
  for (int i = 0; i < 6; ++i) loop.Step(false);
  EXPECT_GT(pictures.Position().y, 0);
  pictures.SetActive(false);
  pictures.SetActive(true);
  loop.Step(false);
  EXPECT_EQ(pictures.Position(), engine::Vec3(0, 0, 0));
  EXPECT_EQ(pictures.Scale(), engine::Vec3(1, 1, 1));
}

}  // namespace
}  // namespace game
