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

TEST(Codec, KeepsUnknownFields) {
  // The unknown fields cover all wire types, including nested groups. They come before, between and after the
  // known fields.
  EXPECT_EQ(ReadAndWrite<ClientInfo>("48 80 01 10 07 49 01 02 03 04 05 06 07 08 4A 01 41 "
                                     "4B 50 01 53 54 4C 08 05 4D 01 02 03 04"),
            "08 05 10 07 48 80 01 49 01 02 03 04 05 06 07 08 4A 01 41 "
            "4B 50 01 53 54 4C 4D 01 02 03 04");
  EXPECT_EQ(ReadAndWrite<GetInfoResponseMessage>("0A 02 48 01 18 00"), "0A 06 08 00 10 00 48 01 18 00");
}

TEST(Codec, AcceptsRepeatedFieldsInAnyOrder) {
  // A repeated number or string replaces the earlier one, a repeated message is merged, and repeated bytes
  // are appended.
  EXPECT_EQ(ReadAndWrite<GetInfoResponseMessage>("18 01 0A 04 10 09 18 03 18 02 0A 02 10 08"),
            "0A 06 08 00 10 08 18 03 18 02");
  EXPECT_EQ(ReadAndWrite<SendTicketMessage>("2A 01 41 0A 01 41 2A 01 42 0A 01 42"), "0A 01 42 2A 02 41 42");
  EXPECT_EQ(ReadAndWrite<ClUserScoresMessage>("0A 03 01 AC 02 08 03"), "08 01 08 AC 02 08 03");

  const auto sales = Read<RemoteSaleData>(FromHex("12 02 10 01 1A 02 10 01 12 02 10 02 1A 02 10 02"));
  ASSERT_EQ(sales.purchases.size(), 2u);
  ASSERT_EQ(sales.coins.size(), 2u);
  EXPECT_EQ(sales.purchases[1].Amount, 2);
  EXPECT_EQ(sales.coins[1].No, 2);
}

TEST(Codec, ReadsIntoAnExistingMessage) {
  const auto ping = Read(FromHex("10 05"), PingResponseMessage{.serverTime = 7, .syncId = 4});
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
  EXPECT_THROW(Read<PingResponseMessage>(std::string(100000, '\x4B')), Error);
}

TEST(Codec, RejectsInvalidValuesOfEnumerations) {
  EXPECT_THROW(Read<ClStatusResponseMessage>(FromHex("08 04")), Error);
  EXPECT_THROW(Read<ClJoinResponseMessage>(FromHex("08 03")), Error);
  EXPECT_THROW(Write(ClJoinResponseMessage{.status = ClJoinStatusType(-1)}), Error);
}

TEST(Codec, StartsFilesWithTheLengthOfTheMessage) {
  const std::string file = WriteWithLength(RemoteConfigData{.version = 3, .jsonData = "{}"});
  EXPECT_EQ(ToHex(file), "00 00 00 06 08 03 12 02 7B 7D");
  EXPECT_EQ(ToHex(WriteWithLength(ClientAssetMetaData{.name = std::string(297, 'x')}).substr(0, 7)),
            "00 00 01 2C 0A A9 02");

  EXPECT_EQ(ReadWithLength<RemoteConfigData>(file + "stale")->jsonData, "{}");
  EXPECT_FALSE(ReadWithLength<RemoteConfigData>(""));
  for (size_t size = 1; size < file.size(); ++size)
    EXPECT_THROW(ReadWithLength<RemoteConfigData>(file.substr(0, size)), Error) << size;
  EXPECT_THROW(ReadWithLength<RemoteConfigData>("\xFF\xFF\xFF\xFF"), Error);
}

}  // namespace
}  // namespace wire
