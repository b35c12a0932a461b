// Commands of the simulated game server for the player's account.
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "town/game_server.h"
#include "wire/chest_messages.h"
#include "wire/session_messages.h"

namespace town {
namespace {

// A day ends at midnight in the player's time zone. In UTC, the next evening may still be the same day.
TEST(DailyBonus, IsOfferedOnTheNextEvening) {
  engine::FakeClock clock;
  clock.SetLocalOffset(-5 * World::Hour);  // as in New York
  clock.Advance(25.5 * World::Hour);       // 20:30
  engine::MemoryFiles files;
  World world;
  const wire::Request request;
  Call call{world, request, &world.AddPlayer()};
  const auto isOffered = [&] {
    const std::string info = AccountCommands().at(wire::MessageTypes::GET_INFO_MSG)(call, "");
    return wire::Read<wire::GetInfoResponseMessage>(info).dailyBonus == 1;
  };
  EXPECT_TRUE(isOffered());
  AccountCommands().at(wire::MessageTypes::DAILY_CLAIM_MSG)(call, wire::Write(wire::DailyClaimMessage()));
  EXPECT_FALSE(isOffered());
  clock.Advance(22.0 * World::Hour);
  EXPECT_TRUE(isOffered());
}

}  // namespace
}  // namespace town
