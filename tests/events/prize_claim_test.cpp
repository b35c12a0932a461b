// Every prize is paid exactly once, whatever happens to the responses.
#include "events/prize_claim.h"

#include <gtest/gtest.h>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/files.h"

namespace game {
namespace {

struct PrizeClaimTest : testing::Test {
  engine::MemoryFiles Files;
  engine::FakeClock Clock;
  PlayerData Data;
  PrizeClaim Claim{"CoinHunt7"};
  int Paid = 0;

  PrizeClaimTest() { Data.User.UserId = 7; }
  auto Start(int64_t event) {
    return Claim.Start(event, [this](bool success) { Paid += success; });
  }
};

TEST_F(PrizeClaimTest, StoredClaimsTakePrecedenceOverTheServer) {
  const struct {
    const char* Name;
    bool Success, HasResponse;
    int Payments;
    bool ClaimedIfServerSaysSo, ClaimedOtherwise;
  } cases[] = {{"granted", true, true, 1, true, true},
               {"possibly granted, but the response is lost", true, false, 1, true, true},
               {"refused", false, true, 0, true, false},
               {"never arrived", false, false, 0, false, false}};
  int64_t event = 20;
  for (const auto& [name, success, hasResponse, payments, claimedIfServerSaysSo, claimedOtherwise] : cases) {
    SCOPED_TRACE(name);
    Paid = 0;
    const auto respond = Start(++event);
    EXPECT_FALSE(Claim.IsClaimed(event, true)) << "the game may end before the response arrives";
    respond(success, hasResponse);
    EXPECT_EQ(Paid, payments);
    EXPECT_EQ(Claim.IsClaimed(event, true), claimedIfServerSaysSo);
    EXPECT_EQ(Claim.IsClaimed(event, false), claimedOtherwise);
  }
}

TEST_F(PrizeClaimTest, TwoResponsesPayOnce) {
  const auto first = Start(5), second = Start(5);
  first(true, true);
  second(true, true);
  EXPECT_EQ(Paid, 1);
}

TEST_F(PrizeClaimTest, AnotherPlayerIsntPaidAndTheFirstOneCanClaimAgain) {
  const auto respond = Start(5);
  Data.User.UserId = 8;
  respond(true, false);
  EXPECT_EQ(Paid, 0);
  Data.User.UserId = 7;
  EXPECT_FALSE(Claim.IsClaimed(5, true));
}

}  // namespace
}  // namespace game
