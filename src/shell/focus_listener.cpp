#include "shell/focus_listener.h"

#include <optional>

#include "engine/clock.h"
#include "engine/per_run.h"
#include "engine/preferences.h"

namespace game {
namespace {

constexpr const char* RealTimeSinceMarkKey = "RTSM";

// What earlier runs had counted when this one began; read at first use.
engine::PerRun<std::optional<double>> countedBefore;

}  // namespace

double FocusListener::RealtimeSinceMark() {
  if (!countedBefore->has_value())
    countedBefore = engine::Preferences::Current().GetFloat(RealTimeSinceMarkKey);
  return **countedBefore + engine::Clock::Current().SinceStart();
}

void FocusListener::MarkTime() {
  countedBefore = -engine::Clock::Current().SinceStart();
  engine::Preferences::Current().SetFloat(RealTimeSinceMarkKey, 0);
  engine::Preferences::Current().Save();
}

}  // namespace game
