#include "shell/start_scene_controller.h"

#include <optional>

#include "engine/clock.h"
#include "engine/format.h"
#include "engine/preferences.h"

namespace game {
namespace {
constexpr std::string_view openGameTime = "OpenGameTime", openGameDays = "ContinuousOpenGameDays";
constexpr int64_t secondsOfDay = 24 * 60 * 60;
}  // namespace

bool StartSceneController::IsFirstOpenGameToday() {
  engine::Preferences& preferences = engine::Preferences::Current();
  const int64_t now = engine::Clock::Current().LocalSeconds();
  const auto last = engine::ToNumber<int64_t>(preferences.GetString(openGameTime));
  if (last && now - *last < 2) return true;  // that was this opening
  if (last && now / secondsOfDay == *last / secondsOfDay) return false;
  preferences.SetString(openGameTime, std::to_string(now));
  const bool counts = last || !preferences.HasKey(openGameDays);
  if (counts) preferences.SetInt(openGameDays, preferences.GetInt(openGameDays) + 1);
  return true;
}

}  // namespace game
