#include "events/event_state.h"

#include <utility>

#include "data/key_value_table.h"
#include "data/simple_db_property_dao.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"

namespace game {

int64_t StoredEventId(StoredKey key) {
  const std::string text = SimpleDbPropertyDao::Instance()->FindValueByKey(UserKey(key)).value_or("");
  return NumberOrZero<int64_t>(text.substr(0, text.find(':')));
}

EventState ReadEventState(std::string_view key, size_t count) {
  const auto text = SimpleDbPropertyDao::Instance()->FindValueByKey(key);
  LogManager::Debug(LogTags::Events, "{0} is parsed as {1}", key, text.value_or("nothing"));
  if (!text) return {};
  std::vector<int64_t> numbers;
  for (const std::string_view number : StringExtensions::Split(*text, ':'))
    numbers.push_back(engine::ToNumber<int64_t>(number).value_or(0));
  if (numbers.size() != count) return {.IsDamaged = true};
  return {std::move(numbers)};
}

bool StartOrCheckDayTimeout(std::string_view key) {
  constexpr int64_t secondsPerDay = 24 * 60 * 60;
  const int64_t now = engine::Clock::Current().UtcSeconds();
  const auto stored = SimpleDbPropertyDao::Instance()->FindValueByKey(key);
  const int64_t start = stored ? NumberOrZero<int64_t>(stored) : now;
  if (!stored || start > now)  // the device's clock was ahead
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, std::to_string(now));
  return now - start >= secondsPerDay;
}

std::string WriteEventState(std::string_view key, const std::vector<int64_t>& numbers) {
  std::string text;
  for (const int64_t number : numbers) text += (text.empty() ? "" : ":") + std::to_string(number);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, text);
  return text;
}

}  // namespace game
