#include "analytics/quintera_ab.h"

#include <algorithm>
#include <cctype>
#include <ranges>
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

constexpr std::string_view LevelCondition = "process_at_level";

int HighestLevelWon() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }

// --- Conditions ---

std::string TextOf(const Value& value) { return value.IsString() ? value.AsString() : value.Text(); }

// A condition such as "<7", "=7", ">7" or "7". If the value is missing, no number matches.
struct Comparison {
  explicit Comparison(const Value& value) {
    if (value.IsNull()) return;
    std::string text = TextOf(value);
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    Operation = '=';
    if (text.find_first_of("<=>") == 0) {
      Operation = text[0];
      text.erase(0, 1);
    }
    const auto number = engine::ToNumber<int>(text);
    if (!number) throw engine::ValueError("not a number to compare with: " + text);
    Operand = *number;
  }
  bool Matches(int number) const {
    if (Operation == '<') return number < Operand;
    if (Operation == '>') return number > Operand;
    return Operation == '=' && number == Operand;
  }

  char Operation = 0;
  int Operand = 0;
};

// Whether a list of platforms contains Android. The names are separated by commas, without spaces.
bool IncludesAndroid(const std::string& platforms) {
  return ("," + engine::LowerCaseAscii(platforms) + ",").find(",android,") != std::string::npos;
}

// Returns whether a condition is met; false if the condition is unknown.
bool IsMet(std::string_view name, const Value& value) {
  if (name == LevelCondition) return true;  // only decides when the test is applied (see ExecutionLevel)
  if (name == "platform") return IncludesAndroid(TextOf(value));
  if (name == "level") return Comparison(value).Matches(HighestLevelWon());
  if (name == "version")
    return Comparison(value).Matches(engine::ToNumber<int>(Constants::ClientVersion).value_or(0));
  if (name == "facebook_connect") {
    const bool isForConnectedPlayers = !Comparison(value).Matches(0);  // true for "=1", ">0"; not "=0", "<1"
    return UserIdHelper::Instance()->IsConnectedToFb() == isForConnectedPlayers;
  }
  return false;
}

bool AreAllConditionsMet(const Value& test) {
  return std::ranges::all_of(test["conditions"].Items(), [](const Value& condition) {
    return IsMet(condition["condition_name"].AsString(), condition["condition_value"]);
  });
}

// Returns the level at which the test has to be applied, or a number below 1 if it has to be applied
// immediately.
int ExecutionLevel(const Value& test) {
  int level = -1;
  for (const Value& condition : test["conditions"].Items())
    if (condition["condition_name"].AsString() == LevelCondition)
      level = engine::ToNumber<int>(TextOf(condition["condition_value"])).value_or(-1);
  return level;
}

// --- A/B tests for later levels ---

// Returns the stored A/B tests, which wait until the player has won a certain level. If the list is
// unreadable, returns an empty one, so that the next response can replace it.
Value LoadWaitingTests() try {
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyAbWaitingList);
  return stored ? Value::Parse(*stored) : Value::List();
} catch (const engine::ValueError&) {
  return Value::List();
}

void StoreWaitingTests(const Value& tests) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  if (tests.Size() > 0)
    properties.UpdateOrCreateValueByKey(KeyAbWaitingList, tests.Text());
  else
    properties.DeleteByKey(KeyAbWaitingList);
}

std::string UrlEncode(const std::string& text) {
  constexpr std::string_view digits = "0123456789ABCDEF";
  std::string encoded;
  for (const unsigned char c : text)
    encoded += std::isalnum(c) ? std::string(1, char(c)) : std::string{'%', digits[c / 16], digits[c % 16]};
  return encoded;
}

// Reports that the player takes part in the test.
void SendEnterEvent(const std::string& testName, const Value& variantId) {
  EventSender::SendEventThreaded("ABTestEnter", HighestLevelWon() + 1, 0,
                                 std::to_string(UserIdHelper::Instance()->UserId), testName,
                                 variantId.Text());
}

// Applies the test, unless a test with the same type and file was applied before.
void ProcessVariant(const Value& test) {
  const Value& variant = test["variant"];
  const std::string& name = test["abtest_name"].AsString();
  const std::string& address = variant["file_url"].AsString();
  const std::string type =
      engine::LowerCaseAscii(StringExtensions::Trim(test["test_types"][size_t(0)].AsString()));
  if (type.empty() || address.find('/') == address.npos) return;
  const std::string onceKey = std::string(KeyAbConsumedPrefix) + engine::ToBase64(type + address);
  if (OnceDataHelper::Instance()->IsPermanentCompleted(onceKey))
    return LogManager::Debug(LogTags::AbTesting, "LumoAB > {0} is already consumed.", name);
  SendEnterEvent(name, variant["variant_id"]);
  FetchAndProcess(type, address, onceKey);
}

// Applies the test immediately if it isn't bound to a level. Adds it to `waiting` if its level is still ahead
// of the player, and ignores it if the player has already reached that level.
void ApplyOrPostpone(const Value& test, Value& waiting) try {
  if (!AreAllConditionsMet(test)) return;
  const int level = ExecutionLevel(test);
  if (level <= 0)
    ProcessVariant(test);
  else if (level > HighestLevelWon() + 1)
    waiting.Push(test);
} catch (const engine::ValueError& error) {
  LogManager::Error(LogTags::AbTesting, "LumoAB > Can Not Consume Lumo A/B: {0}", error.what());
}

}  // namespace

void QuinteraAB::FetchABTests() {
  const std::string service = Address("ABTests"), key = Key("ABTests");
  if (service.empty() || key.empty()) return;
  const std::string user = UrlEncode(LumoAnalytics::GetAnalyticsUserId());
  // A JSON-RPC call with a fixed id. %22 is a quotation mark.
  const std::string parameters = "{%22api_key%22:%22" + key + "%22,%22uid%22:%22" + user + "%22}";
  engine::Http::Current().Send(
      {.Url = service + "?jsonrpc=2.0&method=AB.getTests&id=mcc2&params=" + parameters,
       .Headers = {{"Accept", "application/json"}},
       .MaxBodySize = 1024 * 1024,
       .OnDone = [](const engine::HttpResponse& response) {
         if (response.IsSuccess()) return Consume(response.Body);
         LogManager::Warning(LogTags::AbTesting, "Can not download a/b tests: {0} {1}", response.Status,
                             response.Error);
       }});
}

// Applies the A/B tests in the response that are due now. If the response also contains tests for later
// levels, they replace the stored tests. However, stored tests for the player's next level are kept.
void QuinteraAB::Consume(std::string_view response) try {
  const Value document = Value::Parse(response);
  Value waiting = Value::List();
  for (const Value& test : document["result"].Items()) ApplyOrPostpone(test, waiting);
  if (waiting.Size() == 0) return;
  const Value storedTests = LoadWaitingTests();
  const int nextLevel = HighestLevelWon() + 1;
  for (const Value& test : storedTests.Items())
    if (ExecutionLevel(test) == nextLevel) waiting.Push(test);
  StoreWaitingTests(waiting);
} catch (const engine::ValueError& error) {
  LogManager::Error(LogTags::AbTesting, "Can not parse a/b test due to {0}", error.what());
}

// Applies the stored A/B tests that are due at the highest level that the player has won. Only the level is
// checked here; all other conditions were checked before the tests were stored.
void QuinteraAB::ProcessWaitingABList() try {
  const Value tests = LoadWaitingTests();
  Value due = Value::List(), remaining = Value::List();
  for (const Value& test : tests.Items()) {
    const bool isDue = ExecutionLevel(test) == HighestLevelWon();
    (isDue ? due : remaining).Push(test);
  }
  if (due.Size() == 0) return;
  // Each test downloads a file with new values. If several tests set the same value, the last download to
  // arrive wins. That is usually the first test's, because it is requested last.
  for (const Value& test : due.Items() | std::views::reverse) ProcessVariant(test);
  StoreWaitingTests(remaining);
} catch (const std::exception& error) {
  LogManager::Error(LogTags::AbTesting, "Error processing waiting AB list: {0}", error.what());
}

}  // namespace game
