#include "data/running_time.h"

#include <optional>

#include "data/preference_keys.h"
#include "engine/clock.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {
namespace {

// This value plus SecondsSinceStart() is the running time since the last MarkTime. Empty until it is read
// from the preferences or set by MarkTime.
engine::PerRun<std::optional<double>> previousRunsSeconds;

double SecondsSinceStart() { return engine::Clock::Current().SecondsSinceStart(); }

}  // namespace

double RunningTime::RealtimeSinceMark() {
  if (!previousRunsSeconds->has_value())
    previousRunsSeconds = engine::Preferences::Current().GetFloat(PreferenceKeys::REAL_TIME_SINCE_MARK);
  return **previousRunsSeconds + SecondsSinceStart();
}

void RunningTime::MarkTime() {
  previousRunsSeconds = -SecondsSinceStart();
  SaveRunningTime();
}

void RunningTime::SaveRunningTime() {
  engine::Preferences& preferences = engine::Preferences::Current();
  preferences.SetFloat(PreferenceKeys::REAL_TIME_SINCE_MARK, float(RealtimeSinceMark()));
  preferences.Save();
}

}  // namespace game
