// Data that the simulated servers store between runs.
#include "town/world.h"

#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "town/game_server.h"
#include "town/teams_server.h"

namespace town {
namespace {

constexpr int RocketBakery = 101;  // a team of the town that anybody may join

// If the file is damaged, the stored data is lost, but the game still starts.
TEST(World, IsLoadedFromItsFileOrCreatedAnew) {
  const engine::FakeClock clock;
  engine::MemoryFiles files;
  const auto live = [] {
    World world;
    return world.AddPlayer().Id;
  };
  const int64_t first = live();
  EXPECT_TRUE(World().Find(first));
  const std::string whole = *files.Read(files.DataFolder() / "town");
  std::string changed = whole;
  changed[whole.size() / 2] ^= 1;
  for (const std::string& damaged : {std::string(), whole.substr(0, whole.size() - 9), changed}) {
    engine::Files::Current().Write(files.DataFolder() / "town", damaged);
    World world;
    EXPECT_FALSE(world.Find(first));
    EXPECT_GT(world.Residents().size(), 30u);
  }
}

TEST(World, RemovesTimesThatWereStoredWhileTheClockWasAhead) {
  engine::FakeClock clock;
  engine::MemoryFiles files;
  const int64_t today = clock.UtcSeconds();
  World().Save();
  clock.Advance(double(4 * World::Day));
  int64_t leagueId = 0;
  {
    World world;
    Resident& player = *world.Members(RocketBakery).front();
    player.BonusClaimedAt = World::Now();
    TeamsServer(world).HandleRequest(player, "request-ask-help");
    leagueId = world.LatestEvent(World::League).Id;
  }
  clock.SetUtcSeconds(today);
  World world;
  EXPECT_EQ(world.Members(RocketBakery).front()->BonusClaimedAt, 0);
  EXPECT_EQ(world.Members(RocketBakery).front()->NextLifeRequestAt, 0);
  EXPECT_TRUE(world.FindTeam(RocketBakery)->LifeRequests.empty());
  EXPECT_FALSE(world.FindEvent(World::League, leagueId));
}

TEST(World, AddsUpTheLivesThatMembersHaveGivenThisWeek) {
  engine::FakeClock clock;
  engine::MemoryFiles files;
  World world;
  TeamsServer teams(world);
  const auto givenLives = [&] {
    const wire::GetTeamInfoResponseMessage team = MakeTeamInfo(world, *world.FindTeam(RocketBakery));
    int32_t sum = 0;
    for (const wire::TeamMemberInfo& member : team.teamMembers) sum += member.helpCount;
    EXPECT_EQ(team.teamInfo->helpCount, sum);
    return sum;
  };
  const int32_t before = givenLives();
  Resident& helper = *world.FindWhere(
      [](const Resident& resident) { return resident.TeamId == 0 && resident.HelpCount > 0; });
  teams.HandleRequest(helper, "request-join-team", {RocketBakery});
  EXPECT_EQ(givenLives(), before + helper.HelpCount);
  clock.Advance(double(8 * World::Day));
  EXPECT_EQ(givenLives(), 0) << "a new week has begun";
}

TEST(World, KeepsThePromisedCoinsUntilTheyHaveArrived) {
  const engine::FakeClock clock;
  engine::MemoryFiles files;
  World world;
  Resident& player = world.AddPlayer();
  TeamsServer teams(world);
  teams.HandleRequest(player, "request-join-team", {RocketBakery});
  const auto hasGift = [&] { return teams.HandleRequest(player, "request-read-inbox")[0].IsNull(); };
  EXPECT_TRUE(hasGift());
  teams.Close(1);  // before the response arrives
  EXPECT_TRUE(hasGift());
  EXPECT_TRUE(hasGift()) << "the game may have sent this request before the coins arrived";
  EXPECT_FALSE(hasGift());
}

}  // namespace
}  // namespace town
