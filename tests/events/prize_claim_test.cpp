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
    ClaimResult Result;
    int Payments;
    bool ClaimedIfServerSaysSo, ClaimedOtherwise;
  } cases[] = {{ClaimResult::Granted, 1, true, true},
               {ClaimResult::MaybeGranted, 1, true, true},
               {ClaimResult::Refused, 0, true, false},
               {ClaimResult::NeverArrived, 0, false, false}};
  int64_t event = 20;
  for (const auto& [result, payments, claimedIfServerSaysSo, claimedOtherwise] : cases) {
    SCOPED_TRACE(int(result));
    Paid = 0;
    const auto respond = Start(++event);
    EXPECT_FALSE(Claim.IsClaimed(event, true)) << "the game may end before the response arrives";
    respond(result);
    EXPECT_EQ(Paid, payments);
    EXPECT_EQ(Claim.IsClaimed(event, true), claimedIfServerSaysSo);
    EXPECT_EQ(Claim.IsClaimed(event, false), claimedOtherwise);
  }
}

TEST_F(PrizeClaimTest, TwoResponsesPayOnce) {
  const auto first = Start(5), second = Start(5);
  first(ClaimResult::Granted);
  second(ClaimResult::Granted);
  EXPECT_EQ(Paid, 1);
}

TEST_F(PrizeClaimTest, AnotherPlayerIsntPaidAndTheFirstOneCanClaimAgain) {
  const auto respond = Start(5);
  Data.User.UserId = 8;
  respond(ClaimResult::MaybeGranted);
  EXPECT_EQ(Paid, 0);
  Data.User.UserId = 7;
  EXPECT_FALSE(Claim.IsClaimed(5, true));
}

}  // namespace
}  // namespace game
