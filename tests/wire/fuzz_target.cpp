#include "wire/fuzz_target.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <iterator>

#include "levels/level_pack.h"
#include "support/full_level.h"
#include "wire/codec.h"
#include "wire/envelope.h"
#include "wire/remote_data_messages.h"
#include "wire/session_messages.h"

namespace wire {
namespace {

void Require(bool holds, const char* what) {
  if (holds) return;
  std::fprintf(stderr, "%s\n", what);
  std::abort();
}

template <class M>
void CheckRoundTrip(const M& message) {
  const std::string written = Write(message);
  Require(Write(Read<M>(written)) == written, "A message changes when it is written and read again.");
}

template <class M>
void ReadMessage(std::string_view input) {
  CheckRoundTrip(Read<M>(input));
}

template <class M>
void ReadFile(std::string_view input) {
  if (const auto message = ReadWithLength<M>(input)) CheckRoundTrip(*message);
}

void ReadLevelFile(std::string_view input) {
  const auto level = ReadWithLength<game::LevelMetaData>(input);
  if (!level) return;
  CheckRoundTrip(*level);
  game::CheckSizes(*level);
}

void ReadPack(std::string_view input) { game::LevelReader::getFile(input, "a"); }

constexpr void (*Kinds[])(std::string_view) = {
    ReadMessage<Request>,     ReadMessage<Response>,      ReadLevelFile,
    ReadFile<RemoteSaleData>, ReadFile<RemoteConfigData>, ReadPack};

double Milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Whether reading the input takes more than `limit` milliseconds, even in the fastest of a few runs. A single
// run could be slow because the machine is busy.
bool TakesLongerThan(double limit, std::string_view input) {
  for (int run = 0; run < 5; ++run) {
    const double start = Milliseconds();
    ReadAnything(input);
    if (Milliseconds() - start <= limit) return false;
  }
  return true;
}

}  // namespace

void ReadAnything(std::string_view input) {
  if (input.empty()) return;
  try {
    Kinds[uint8_t(input[0]) % std::size(Kinds)](input.substr(1));
  } catch (const Error&) {
  }
}

std::vector<std::string> Seeds() {
  const Request request{
      .user = UserMetaData{.userId = 42, .token = "token", .fbId = "7"},
      .messages = {{.type = MessageTypes::GET_INFO_MSG},
                   {.type = MessageTypes::LOGIN_MSG, .data = Write(LoginMessage{"id"}), .id = 1}},
      .syncId = 3,
      .deviceId = "device",
      .versionNo = 3257};
  const Response response{.resultCode = ResultCodes::RESULT_OUT_OF_SYNC,
                          .messages = {{.type = MessageTypes::PING_RESPONSE_MSG,
                                        .data = Write(PingResponseMessage{.serverTime = -1}),
                                        .id = 300,
                                        .resultCode = ResultCodes::RESULT_THROTTLE}},
                          .lastDeviceId = "skip",
                          .UnknownFields = "\x49 fixed64\x4B\x4C"};
  const RemoteSaleData sales{.version = 3, .purchases = {{"Hammer", 200, 3}}, .coins = {{"pack", 1, 100, 2}}};
  const game::LevelFile files[] = {{"b", "first"}, {"a", "second"}};
  const std::string inputs[] = {Write(request),
                                Write(response),
                                WriteWithLength(support::FullLevel()),
                                WriteWithLength(sales),
                                WriteWithLength(RemoteConfigData{.version = 3, .jsonData = "{}"}),
                                game::MakeLevelPack(files)};
  std::vector<std::string> seeds;
  for (const std::string& input : inputs) seeds.push_back(char(seeds.size()) + input);
  return seeds;
}

}  // namespace wire

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  const std::string_view input(reinterpret_cast<const char*>(bytes), size);
  const double limit = std::max(1.0, double(size) / 1024);  // 1 ms per KiB
  wire::Require(!wire::TakesLongerThan(limit, input), "An input takes too long.");
  return 0;
}
