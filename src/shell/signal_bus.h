// Signals raised when an external service reports something to the game.
#pragma once

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

struct AttributionConversionData;

struct AttributionSignals {
  engine::Signal<const AttributionConversionData&> OnReceiveConversionData;
};

struct SignalBus {
  static inline engine::PerRun<AttributionSignals> Attribution;
};

}  // namespace game
