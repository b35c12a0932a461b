#include "shell/focus_listener.h"

#include <optional>

#include "data/preference_keys.h"
#include "engine/clock.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {
namespace {

// What earlier runs had counted when this one began; read at first use.
engine::PerRun<std::optional<double>> countedBefore;

}  // namespace

double FocusListener::RealtimeSinceMark() {
  if (!countedBefore->has_value())
    countedBefore = engine::Preferences::Current().GetFloat(PreferenceKeys::REAL_TIME_SINCE_MARK);
  return **countedBefore + engine::Clock::Current().SinceStart();
}

void FocusListener::MarkTime() {
  countedBefore = -engine::Clock::Current().SinceStart();
  engine::Preferences::Current().SetFloat(PreferenceKeys::REAL_TIME_SINCE_MARK, 0);
  engine::Preferences::Current().Save();
}

}  // namespace game
