// The A/B test that gives players more moves after many tries.
#include <algorithm>

#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "shell/string_extensions.h"

namespace game {
namespace {

constexpr int ExtraMovesPerStep = 5;
constexpr int MaxTries = 999;

const LevelListener triesListener{LevelStep::ResetTries,
                                  [](const LevelOutcome&) { LevelBuilder::ResetLevelTryCount(); }};

std::optional<std::string> Read(std::string_view key) {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(key);
}

// Reads two numbers separated by a comma. An invalid number counts as 0.
std::optional<std::pair<int, int>> ParseTwoNumbers(const std::optional<std::string>& text) {
  const size_t comma = text ? text->find(',') : std::string::npos;
  if (comma == std::string::npos || comma != text->rfind(',')) return {};
  const auto number = [](std::string_view part) {
    return engine::ToNumber<int>(StringExtensions::Trim(part)).value_or(0);
  };
  const std::string_view parts = *text;
  return {{number(parts.substr(0, comma)), number(parts.substr(comma + 1))}};
}

std::string TryCountKey() { return UserKey(KeyLevelTryCount); }

// Returns how often the player has tried the level. Only the tries at the last level are stored.
int TryCount(int levelNo) {
  const auto levelAndTries = ParseTwoNumbers(Read(TryCountKey()));
  if (!levelAndTries || levelAndTries->first != levelNo) return 0;
  return std::clamp(levelAndTries->second, 0, MaxTries);
}

}  // namespace

void LevelBuilder::ReadLevelMoveABData() {
  if (!OpenedAttempt->DownloadedFile.empty()) return;
  const auto startAndInterval = ParseTwoNumbers(Read(KeyAbLevelMove));
  if (!startAndInterval) return;
  _levelMoveABStartCount = std::clamp(startAndInterval->first, 0, MaxTries);
  _levelMoveABInterval = std::clamp(startAndInterval->second, 0, MaxTries);
}

int LevelBuilder::LevelMoveABCount(int levelNo) const {
  if (_levelMoveABStartCount == 0 && _levelMoveABInterval == 0) return 0;
  const int triesSinceStart = TryCount(levelNo) - _levelMoveABStartCount;
  if (triesSinceStart < 0) return 0;
  const int laterSteps = _levelMoveABInterval > 0 ? triesSinceStart / _levelMoveABInterval : 0;
  return ExtraMovesPerStep * (1 + laterSteps);
}

// Counts another try at the level. If the disk is full, the try isn't counted, but the player can continue
// the level.
void LevelBuilder::IncreaseLevelTryCount(int levelNo) {
  if (!Read(KeyAbLevelMove)) return;
  const std::string tries = std::to_string(levelNo) + "," + std::to_string(TryCount(levelNo) + 1);
  engine::RunGuarded("LevelBuilder", [&] {
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(TryCountKey(), tries);
  });
}

void LevelBuilder::ResetLevelTryCount() { SimpleDbPropertyDao::Instance()->DeleteByKey(TryCountKey()); }

}  // namespace game
