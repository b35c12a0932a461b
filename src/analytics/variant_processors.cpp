#include "analytics/variant_processors.h"

#include <algorithm>
#include <future>
#include <mutex>

#include "data/keys.h"
#include "data/once_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "engine/archive.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "shell/task.h"

namespace game {
namespace {

constexpr size_t MaxFileSize = 64 * 1024, MaxArchiveSize = 32 * 1024 * 1024;

void Complete(const std::string& onceKey) { OnceDataHelper::Instance()->PermanentCompleteKey(onceKey); }

void Store(StoredKey key, const std::string& value) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, value);
}

// --- Settings from A/B tests ---

// Stores the settings for offers of extra moves. Reads lines such as "Interval:3".
bool StoreOffers(std::string_view body) {
  constexpr std::pair<std::string_view, StoredKey> settings[] = {
      {"Free", KeyAbFreeEgo}, {"Moves", KeyAbMoveCount}, {"Interval", KeyAbFreeEgoInterval}};
  for (const std::string_view line : StringExtensions::Split(body, '\n')) {
    const auto parts = StringExtensions::Split(line, ':');
    if (parts.size() != 2) continue;
    for (const auto& [name, key] : settings)
      if (parts[0] == name) Store(key, std::string(StringExtensions::Trim(parts[1])));
  }
  return true;  // unknown lines don't make the file invalid
}

// Stores the value from the text of a downloaded file, for example "3,2" from "level_move:3,2". Ignores the
// text if it starts with another name. Returns false if the colon is missing.
bool StoreValue(std::string_view body, std::string_view name, StoredKey key) {
  const auto parts = StringExtensions::Split(body, ':');
  if (engine::LowerCaseAscii(parts[0]) != name) return true;
  if (parts.size() < 2) return false;
  Store(key, std::string(StringExtensions::Trim(parts[1])));
  return true;
}

struct VariantProcessor {
  std::string_view Type;
  bool (*Process)(std::string_view body);  // returns false if the file is invalid
};

// Processor for tests that have ended. Does nothing, but returns true, so that the test counts as applied.
constexpr auto ignore = [](std::string_view) { return true; };

// All types of tests, except for LevelType.
constexpr VariantProcessor processors[] = {
    {"ego", StoreOffers},
    {"level_move", [](std::string_view body) { return StoreValue(body, "level_move", KeyAbLevelMove); }},
    {"buy_coins", [](std::string_view body) { return StoreValue(body, "bundle", KeyAbBundle); }},
    {"social",
     [](std::string_view body) { return StoreValue(body, "social_tutorial", KeyAbSocialTutorial); }},
    {"coin_reward", ignore},
    {"life_duration", ignore},
    {"start_coin", ignore},
    {"piggy_bank", ignore},
    {"level_chest", ignore},
    {"star_chest", ignore},
};

void ApplySettings(const VariantProcessor& processor, const std::string& body, const std::string& onceKey) {
  if (processor.Process(body)) return Complete(onceKey);
  LogManager::Error(LogTags::BaseVariantProcessor, "Invalid file for the A/B test type {0}.", processor.Type);
}

// --- Levels of an A/B test, from an archive that is unpacked on another thread ---

constexpr std::string_view LevelType = "level";

// Unpacks an archive of levels, which replace those of earlier archives. The mutex is needed because two
// archives can arrive at the same time.
bool UnpackLevels(const std::string& content) {
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  engine::Files& files = engine::Files::Current();
  const auto archive = files.DataFolder() / "ablevels.zip";
  const bool done =
      files.Write(archive, content) && engine::ReplaceFolderFromZip(archive, files.DataFolder() / "ablevels");
  files.Remove(archive);
  return done;
}

engine::Routine CompleteWhenUnpacked(std::shared_future<bool> unpacked, std::string onceKey) {
  co_await engine::Until(
      [unpacked] { return unpacked.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  if (unpacked.get()) Complete(onceKey);
}

void ApplyLevels(const std::string& archive, const std::string& onceKey) {
  auto unpacked = std::async(std::launch::async, UnpackLevels, archive).share();
  StartTask(CompleteWhenUnpacked(std::move(unpacked), onceKey), LifeTime::App);
}

}  // namespace

void FetchAndProcess(const std::string& testType, std::string_view address, const std::string& onceKey) {
  const bool hasLevels = testType == LevelType;
  const auto* processor = std::ranges::find(processors, testType, &VariantProcessor::Type);
  if (!hasLevels && processor == std::end(processors))
    return LogManager::Warning(LogTags::AbTesting, "Cannot process AB type:{0}", testType);
  const std::string_view url = StringExtensions::Trim(address);
  if (!IsSafeAddress(url))
    return LogManager::Error(LogTags::AbTesting, "The address of the variant is not safe.");
  const auto onDone = [=](const engine::HttpResponse& response) {
    if (!response.IsSuccess())
      LogManager::Warning(LogTags::AbTesting, "Can not fetch variant: {0} {1}", response.Status,
                          response.Error);
    else if (hasLevels)
      ApplyLevels(response.Body, onceKey);
    else
      ApplySettings(*processor, response.Body, onceKey);
  };
  const size_t maxSize = hasLevels ? MaxArchiveSize : MaxFileSize;
  engine::Http::Current().Send({.Url = std::string(url), .MaxBodySize = maxSize, .OnDone = onDone});
}

}  // namespace game
