// Tests the simulated Facebook server, which provides the player's friends and their pictures.
#include "town/friends.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/clock.h"
#include "engine/files.h"
#include "social/friends/facebook_image_utils.h"

namespace town {
namespace {

// There must be many different profile pictures among friends and people to invite. The game also downloads
// the player's own picture, but only if the player's id is numeric.
TEST(Friends, HavePicturesAndOthersCanBeInvited) {
  const engine::FakeClock clock;
  engine::MemoryFiles files;
  const World world;
  const engine::Value player = engine::Value::Parse(HandleFacebookRequest(world, "/me?fields=id").Body);
  EXPECT_GT(player["invitable_friends"]["data"].Size(), 10u);
  std::set<std::string> faces;
  for (const char* list : {"friends", "invitable_friends"})
    for (const engine::Value& person : player[list]["data"].Items())
      faces.insert(HandleFacebookRequest(world, "/" + person["id"].AsString() + "/picture?type=large").Body);
  EXPECT_GT(faces.size(), 20u);
  EXPECT_TRUE(game::FacebookImageUtils::IsPlainId(player["id"].AsString()));
}

}  // namespace
}  // namespace town
