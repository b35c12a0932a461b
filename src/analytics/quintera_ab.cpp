#include "analytics/quintera_ab.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "analytics/event_sender.h"
#include "analytics/lumo_analytics.h"
#include "analytics/variant_processors.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/user_id_helper.h"
#include "engine/base64.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"

namespace game {
namespace {
using engine::Value;

constexpr double TimeoutSeconds = 5;
constexpr std::string_view AtLevel = "process_at_level";

int HighestLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }

std::string Lower(std::string_view text) {
  std::string lower(StringExtensions::Trim(text));
  std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return lower;
}

// --- Conditions ---

// "<7", "=7", ">7" or "7".
struct Comparison {
  explicit Comparison(std::string text) {
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    if (text.find_first_of("<=>") == 0) {
      Operation = text[0];
      text.erase(0, 1);
    }
    const auto number = engine::ToNumber<int>(text);
    if (!number) throw engine::ValueError("no number to compare with: " + text);
    With = *number;
  }
  bool Holds(int number) const {
    return Operation == '<' ? number < With : Operation == '>' ? number > With : number == With;
  }

  char Operation = '=';
  int With = 0;
};

bool NamesAndroid(std::string_view platforms) {
  for (size_t from = 0; from <= platforms.size();) {
    const size_t comma = std::min(platforms.find(',', from), platforms.size());
    if (Lower(platforms.substr(from, comma - from)) == "android") return true;
    from = comma + 1;
  }
  return false;
}

// Those that the game doesn't know are never met.
bool IsMet(std::string_view name, const std::string& value) {
  if (name == AtLevel) return true;
  if (name == "platform") return NamesAndroid(value);
  if (name == "level") return Comparison(value).Holds(HighestLevel());
  if (name == "version")
    return Comparison(value).Holds(engine::ToNumber<int>(Constants::ClientVersion).value_or(0));
  // "=1" and ">0" mean connected, "=0" and "<1" not connected.
  if (name == "facebook_connect")
    return UserIdHelper::Instance()->IsConnectedToFb() != Comparison(value).Holds(0);
  return false;
}

// --- Tests that wait ---

void StoreWaiting(const Value& tests) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  if (tests.Size() > 0)
    properties.UpdateOrCreateValueByKey(KeyAbWaitingList, tests.Text());
  else
    properties.DeleteByKey(KeyAbWaitingList);
}

std::string Encoded(const std::string& text) {
  std::string encoded;
  for (const unsigned char c : text)
    encoded += std::isalnum(c) ? std::string(1, char(c)) : engine::Format("%{0:X2}", int(c));
  return encoded;
}

}  // namespace

void QuinteraAB::FetchABTests() {
  const std::string service = Address("ABTests"), key = Key("ABTests");
  if (service.empty() || key.empty()) return;
  const std::string user = Encoded(LumoAnalytics::GetAnalyticsUserId());
  engine::Http::Current().Send(
      {.Url = service + "?jsonrpc=2.0&method=AB.getTests&id=mcc2&params={%22api_key%22:%22" + key +
              "%22,%22uid%22:%22" + user + "%22}",
       .Headers = {{"Accept", "application/json"}},
       .Largest = 1024 * 1024,
       .ConnectTimeout = TimeoutSeconds,
       .Timeout = TimeoutSeconds,
       .OnDone = [](const engine::HttpResponse& response) {
         if (response.Good()) return Consume(response.Body);
         LogManager::Warning(LogTags::AbTesting, "Can not download a/b tests: {0} {1}", response.Status,
                             response.Error);
       }});
}

std::optional<int> QuinteraAB::ExecutionLevel(const Value& test) {
  int level = -1;
  for (const Value& condition : test["conditions"].Items()) {
    const std::string& name = condition["condition_name"].AsString();
    const Value& wanted = condition["condition_value"];
    const std::string value = wanted.IsString() ? wanted.AsString() : wanted.Text();
    if (name == AtLevel) level = engine::ToNumber<int>(value).value_or(-1);
    if (!IsMet(name, value)) return {};
  }
  return level;
}

void QuinteraAB::Consume(std::string_view answer) {
  Value document;
  try {
    document = Value::Parse(answer);
  } catch (const engine::ValueError& error) {
    return LogManager::Error(LogTags::AbTesting, "Can not parse a/b test due to {0}", error.what());
  }
  Value waiting = Value::List();
  for (const Value& test : document["result"].Items())
    if (ConsumeTest(test)) waiting.Push(test);
  if (waiting.Size() > 0) StoreWaiting(waiting);
}

// True for one that has to wait.
bool QuinteraAB::ConsumeTest(const Value& test) try {
  const auto level = ExecutionLevel(test);
  if (level && *level <= 0) ProcessVariant(test);
  return level && *level > HighestLevel() + 1;
} catch (const engine::ValueError& error) {
  LogManager::Error(LogTags::AbTesting, "LumoAB > Can Not Consume Lumo A/B: {0}", error.what());
  return false;
}

void QuinteraAB::ProcessWaitingABList() {
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyAbWaitingList);
  if (!stored) return;
  Value left = Value::List();
  try {
    const Value tests = Value::Parse(*stored);
    for (const Value& test : tests.Items())
      if (ExecutionLevel(test) == HighestLevel())
        ProcessVariant(test);
      else
        left.Push(test);
    if (left.Size() == tests.Size()) return;
  } catch (const engine::ValueError& error) {
    LogManager::Error(LogTags::AbTesting, "Error processing waiting AB list: {0}", error.what());
  }
  StoreWaiting(left);
}

void QuinteraAB::ProcessVariant(const Value& test) {
  const Value& variant = test["variant"];
  const std::string& name = test["abtest_name"].AsString();
  const std::string& address = variant["file_url"].AsString();
  const std::string type = Lower(test["test_types"][size_t(0)].AsString());
  if (type.empty() || address.find('/') == address.npos) return;
  const std::string onceKey = "ab_" + engine::ToBase64(type + address);
  if (OnceDataHelper::Instance()->IsPermanentCompleted(onceKey))
    return LogManager::Debug(LogTags::AbTesting, "LumoAB > {0} is already consumed.", name);
  EventSender::SendEventThreaded("ABTestEnter", HighestLevel() + 1, 0,
                                 std::to_string(UserIdHelper::Instance()->UserId), name,
                                 variant["variant_id"].Text());
  FetchAndProcess(type, address, onceKey);
}

}  // namespace game
