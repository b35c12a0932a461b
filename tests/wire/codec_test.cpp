#include "wire/codec.h"

#include <gtest/gtest.h>

#include "support/hex.h"
#include "wire/champions_league_messages.h"
#include "wire/envelope.h"
#include "wire/remote_data_messages.h"
#include "wire/session_messages.h"
#include "wire/support_messages.h"

namespace wire {
namespace {

using support::FromHex;
using support::ToHex;

template <class M>
std::string ReadAndWrite(std::string_view hex) {
  return ToHex(Write(Read<M>(FromHex(hex))));
}

// The unknown fields come before, between and after the known ones.
TEST(Codec, KeepsUnknownFields) {
  const std::string version = "08 05 ", maxLevel = "10 07 ";
  // One unknown field for each way of storing a value.
  const std::string number = "48 80 01 ", eightBytes = "49 01 02 03 04 05 06 07 08 ", text = "4A 01 41 ",
                    groupInGroup = "4B 50 01 53 54 4C ", fourBytes = "4D 01 02 03 04";
  EXPECT_EQ(
      ReadAndWrite<ClientInfo>(number + maxLevel + eightBytes + text + groupInGroup + version + fourBytes),
      version + maxLevel + number + eightBytes + text + groupInGroup + fourBytes);

  const std::string newField = "\x48\x01";  // field 9: 1
  const GetInfoResponseMessage info{.clientInfo = ClientInfo{.UnknownFields = newField}};
  EXPECT_EQ(Read<GetInfoResponseMessage>(Write(info)).clientInfo->UnknownFields, newField);
}

// Bytes of two messages, one after the other, count as one message.
TEST(Codec, AcceptsRepeatedFieldsInAnyOrder) {
  const auto info = Read<GetInfoResponseMessage>(
      Write(GetInfoResponseMessage{.clientInfo = ClientInfo{.maxLevel = 9, .forceMinAndroidVersion = 3},
                                   .dailyBonus = 1}) +
      Write(GetInfoResponseMessage{.clientInfo = ClientInfo{.maxLevel = 8}, .dailyBonus = 2}));
  EXPECT_EQ(info.dailyBonus, 2) << "the second number must replace the first one";
  EXPECT_EQ(info.clientInfo->maxLevel, 8);
  EXPECT_EQ(info.clientInfo->forceMinAndroidVersion, 3) << "messages must be merged";

  const auto ticket = Read<SendTicketMessage>(Write(SendTicketMessage{.subject = "A", .logFile = "A"}) +
                                              Write(SendTicketMessage{.subject = "B", .logFile = "B"}));
  EXPECT_EQ(ticket.subject, "B") << "the second string must replace the first one";
  EXPECT_EQ(ticket.logFile, "AB") << "bytes must be appended";

  const std::string packedNumbers = "0A 03 01 AC 02 ", oneNumber = "08 03";
  EXPECT_EQ(Read<ClUserScoresMessage>(FromHex(packedNumbers + oneNumber)).idList,
            (std::vector<int64_t>{1, 300, 3}));

  const auto sales =
      Read<RemoteSaleData>(Write(RemoteSaleData{.purchases = {{.Amount = 1}}, .coins = {{.No = 1}}}) +
                           Write(RemoteSaleData{.purchases = {{.Amount = 2}}, .coins = {{.No = 2}}}));
  ASSERT_EQ(sales.purchases.size(), 2u);
  ASSERT_EQ(sales.coins.size(), 2u);
  EXPECT_EQ(sales.purchases[1].Amount, 2);
  EXPECT_EQ(sales.coins[1].No, 2);
}

TEST(Codec, ReadsIntoAnExistingMessage) {
  const std::string syncId = "10 05";
  const auto ping = Read(FromHex(syncId), PingResponseMessage{.serverTime = 7, .syncId = 4});
  EXPECT_EQ(ping.serverTime, 7);
  EXPECT_EQ(ping.syncId, 5);
}

TEST(Codec, RejectsMalformedBytes) {
  const char* const cases[] = {
      "08",                                   // ends before the value
      "08 80",                                // ends inside the value
      "08 80 80 80 80 80 80 80 80 80 80 01",  // more than ten bytes
      "1A 05 41",                             // a string longer than the message
      "1A FF FF FF FF FF FF FF FF FF 01",     // a string with an impossible length
      "0A 01 41",                             // a string instead of a number
      "18 01",                                // a number instead of a string
      "00 01",                                // there is no field 0
      "4C",                                   // the end of a group that didn't start
      "4B 54",                                // a group that ends with the number of another one
      "4B",                                   // a group without an end
      "4F",                                   // a wire type that doesn't exist
  };
  for (const char* hex : cases) EXPECT_THROW(Read<PingResponseMessage>(FromHex(hex)), Error) << hex;
  const std::string endlessGroups(100000, '\x4B');
  EXPECT_THROW(Read<PingResponseMessage>(endlessGroups), Error);
}

TEST(Codec, RejectsInvalidValuesOfEnumerations) {
  // This message has a number in the field that contains the status in the others.
  const auto status = [](int32_t value) { return Write(ClClaimMessage{.ClId = value}); };
  EXPECT_THROW(Read<ClStatusResponseMessage>(status(int32_t(ClStatusType::FINISHED) + 1)), Error);
  EXPECT_THROW(Read<ClJoinResponseMessage>(status(int32_t(ClJoinStatusType::NO_NICKNAME) + 1)), Error);
  EXPECT_THROW(Write(ClJoinResponseMessage{.status = ClJoinStatusType(-1)}), Error);
}

// The length has four bytes, the most significant first.
TEST(Codec, StartsFilesWithTheLengthOfTheMessage) {
  const RemoteConfigData message{.version = 3, .jsonData = "{}"};
  const std::string file = WriteWithLength(message);
  EXPECT_EQ(ToHex(file), "00 00 00 06 " + ToHex(Write(message)));
  const RemoteConfigData longMessage{.jsonData = std::string(295, 'x')};
  ASSERT_EQ(Write(longMessage).size(), 300u);
  EXPECT_EQ(ToHex(WriteWithLength(longMessage).substr(0, 4)), "00 00 01 2C");

  EXPECT_EQ(ReadWithLength<RemoteConfigData>(file + "stale")->jsonData, "{}");
  EXPECT_FALSE(ReadWithLength<RemoteConfigData>(""));
  for (size_t size = 1; size < file.size(); ++size)
    EXPECT_THROW(ReadWithLength<RemoteConfigData>(file.substr(0, size)), Error) << size;
  EXPECT_THROW(ReadWithLength<RemoteConfigData>("\xFF\xFF\xFF\xFF"), Error);
}

}  // namespace
}  // namespace wire
