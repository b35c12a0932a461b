#include <gtest/gtest.h>

#include <limits>
#include <source_location>

#include "support/hex.h"
#include "wire/champions_league_messages.h"
#include "wire/chest_messages.h"
#include "wire/codec.h"
#include "wire/envelope.h"
#include "wire/event_messages.h"
#include "wire/leaderboard_messages.h"
#include "wire/nickname_messages.h"
#include "wire/progress_messages.h"
#include "wire/remote_data_messages.h"
#include "wire/session_messages.h"
#include "wire/star_tournament_messages.h"
#include "wire/support_messages.h"
#include "wire/team_chest_messages.h"
#include "wire/team_messages.h"
#include "wire/team_tournament_messages.h"

namespace wire {
namespace {

const std::string MinusOne = "FF FF FF FF FF FF FF FF FF 01";

// Expects the message to be written as these bytes. Also expects that reading the bytes and writing the
// result returns the same bytes. 08, 10, 18 … begin fields 1, 2, 3 … if these are numbers. 0A, 12, 1A … begin
// fields 1, 2, 3 … if these are strings or messages, whose length follows.
template <class M>
void Expect(const M& message, std::string_view hex,
            const std::source_location& caller = std::source_location::current()) {
  const testing::ScopedTrace trace(caller.file_name(), int(caller.line()), "the message");
  EXPECT_EQ(support::ToHex(Write(message)), hex);
  EXPECT_EQ(support::ToHex(Write(Read<M>(support::FromHex(hex)))), hex);
}

TEST(Messages, AreWrittenAsTheServerExpects) {
  // Envelopes
  Expect(Request{.messages = {{.type = MessageTypes::GET_INFO_MSG}}, .versionNo = 3257},
         "12 02 08 3D 28 B9 19");
  Expect(Response{}, "");
  Expect(GenericMessage{.type = MessageTypes::TT_CLAIM_RESPONSE, .data = "", .id = 1}, "08 58 12 00 18 01");
  constexpr auto newerType = MessageTypes(23);
  Expect(GenericMessage{.type = newerType, .resultCode = ResultCodes::RESULT_DELETED_USER}, "08 17 20 09");
  Expect(UserMetaData{.userId = 1}, "08 01");
  Expect(Response{.resultCode = ResultCodes::RESULT_THROTTLE}, "08 08");

  // Session
  Expect(PingResponseMessage{}, "08 00");
  Expect(LoginMessage{}, "");
  Expect(LoginMessage{.autoLoginId = ""}, "0A 00");
  Expect(GetInfoResponseMessage{.clientInfo = ClientInfo{.forceMinAndroidVersion = 3}},
         "0A 06 08 00 10 00 18 03 18 00");
  Expect(ConsentAddMessage{.timestamp = std::numeric_limits<int64_t>::max()},
         "08 FF FF FF FF FF FF FF FF 7F 10 00");

  // Progress
  Expect(InventoryMetaData{}, "");
  Expect(InventoryMetaData{.coins = 100}, "08 64");
  Expect(InventoryMetaData{.unlimitedLife = -1}, "70 " + MinusOne);
  Expect(UserLevelProgressMetaData{}, "08 00 10 00 18 00");
  Expect(SyncLevelMessage{}, "");
  Expect(SyncLevelMessage{{{.levelNo = 12, .score = 3450, .stars = 3}}}, "0A 07 08 0C 10 FA 1A 18 03");
  Expect(SyncFullResponseMessage{}, "");
  Expect(SyncFullResponseMessage{.inventory = InventoryMetaData{}}, "12 00");
  Expect(LifeSentMessage{}, "18 00");

  // Chests
  Expect(SyncChestMessage{}, "");
  Expect(SyncChestMessage{ChestMetaData{}}, "0A 00");
  Expect(SyncChestMessage{ChestMetaData{20}}, "0A 02 08 14");
  Expect(DailyClaimMessage{}, "08 00");
  Expect(DailyClaimMessage{-1}, "08 " + MinusOne);
  Expect(DailyClaimResponseMessage{}, "08 00 10 00");
  Expect(GetStarChestResponseMessage{}, "");
  Expect(SyncStarChestResponseMessage{}, "08 00 10 00 18 00");
  Expect(MarkStarChestResponseMessage{}, "08 00");

  // Support
  Expect(SendTicketMessage{}, "");
  Expect(SendTicketMessage{.subject = "S", .logFile = "", .nick_name = "N"}, "0A 01 53 2A 00 82 01 01 4E");
  Expect(SendLogFileMessage{}, "");
  Expect(SendLogFileMessage{.filename = ""}, "0A 00");

  // Downloads
  Expect(RemoteConfigData{.version = 3, .jsonData = "{}"}, "08 03 12 02 7B 7D");
  Expect(RemoteSaleData{.purchases = {{}}, .coins = {{}}}, "08 00 12 04 10 00 18 00 1A 06 10 00 18 00 20 00");
  Expect(RemotePurchase{}, "10 00 18 00");
  Expect(RemotePurchase{.Name = ""}, "0A 00 10 00 18 00");
  Expect(RemoteCoins{}, "10 00 18 00 20 00");
  Expect(GetClientAssetsResponseMessage{}, "");
  Expect(ClientAssetMetaData{.name = "N"}, "0A 01 4E");

  // Friends and leaderboards
  Expect(FriendScore{}, "");
  Expect(FriendScore{.score = 7}, "10 07");
  Expect(FacebookLeaderboardEntry{.facebookId = "", .badge = ""}, "0A 00 10 00 18 00 22 00");
  Expect(PlayersLeaderboardEntry{}, "08 00 10 00 20 00 38 00 40 00");
  Expect(TeamLeaderboardEntryData{}, "08 00 18 00 28 00");
  Expect(GetAllLeaderboardsResponseMessage{.nativeName = "Local"}, "2A 05 4C 6F 63 61 6C");
  Expect(GetFacebookLeaderboardMessage{{"1", "2"}}, "0A 01 31 0A 01 32");

  // Teams and nicknames
  Expect(TeamInfo{}, "08 00 10 00 18 00 20 00 30 00 48 00 50 00");
  Expect(TeamInfo{.name = "", .badge = "", .description = "", .isClosed = true},
         "08 00 10 00 18 00 20 00 2A 00 30 00 3A 00 42 00 48 01 50 00");
  Expect(TeamMemberInfo{}, "10 00 18 00 20 00 28 00");
  Expect(TeamChangeMessage{{{.action = 1}, {.action = 2}}},
         "0A 06 08 01 10 00 18 00 0A 06 08 02 10 00 18 00");
  Expect(GetTeamInfoResponseMessage{}, "");
  Expect(CreateSocialUserMessage{}, "");
  Expect(ChangeNicknameMessage{""}, "0A 00");
  Expect(ChangeNicknameResponseMessage{}, "08 00");

  // Events, league, tournaments and team chest
  Expect(EventData{}, "08 00 10 00 18 00 20 00 28 00 30 00 40 00");
  Expect(EventData{.data = ""}, "08 00 10 00 18 00 20 00 28 00 30 00 3A 00 40 00");
  Expect(ClStatusResponseMessage{}, "08 00");
  Expect(ClMember{}, "18 00 20 00");
  Expect(ClMember{.id = "", .nickname = ""}, "0A 00 12 00 18 00 20 00");
  Expect(ClLeaderboard{}, "08 00");
  Expect(ClJoinMessage{}, "08 00");
  Expect(ClJoinResponseMessage{.status = ClJoinStatusType::NO_NICKNAME}, "08 02");
  Expect(ClSyncLevelMessage{}, "08 00 10 00 18 00");
  Expect(ClUserScoresMessage{{1, 300}}, "08 01 08 AC 02");
  Expect(StStatusMessage{}, "08 00 10 00");
  Expect(StStatusResponseMessage{.status = 5}, "08 05 10 00 18 00");
  Expect(StMemberInfo{}, "08 00 18 00 30 00");
  Expect(StClaimMessage{}, "08 00");
  Expect(TcStatusResponseMessage{.teamMembers = {{}, {}}, .chestMembers = {{}}},
         "08 00 10 00 18 00 20 00 32 08 10 00 18 00 20 00 28 00 32 08 10 00 18 00 20 00 28 00 "
         "3A 06 08 00 10 00 18 00");
  Expect(TcStatusMessage{.eventId = 1LL << 40}, "08 80 80 80 80 80 20 10 00");
  Expect(TcClaimMessage{}, "08 00 10 00");
  Expect(TtStatusMessage{}, "08 00 10 00 18 00");
  Expect(TtStatusResponseMessage{}, "08 00 10 00 18 00 20 00 28 00 30 00");
  Expect(TtTeamInfo{}, "08 00 20 00");
  Expect(TtMemberInfo{}, "08 00 18 00 20 00");
}

TEST(Messages, ContainTheAccountOfALinkedDevice) {
  const auto account = LinkedAccount::Parse("ok 42 tok");
  ASSERT_TRUE(account);
  EXPECT_EQ(account->UserId, 42);
  EXPECT_EQ(account->Token, "tok");
  for (const char* text : {"", "ok", "ok 42", "ok 42 ", "ok 0 tok", "ok -5 tok", "ok x tok", "OK 42 tok",
                           "ok  42 tok", "ok 42 tok "})
    EXPECT_FALSE(LinkedAccount::Parse(text)) << text;
}

}  // namespace
}  // namespace wire
