#include "engine/retry_backoff.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/random.h"

namespace engine {

void RetryBackoff::Begin() {
  _endsAt = Clock::Current().SecondsSinceStart() + _nextSeconds * double(Random::Visuals().Range(0.5f, 1.5f));
  _nextSeconds = std::min(_nextSeconds * 2, 40.0);
}

bool RetryBackoff::IsOver() const { return Clock::Current().SecondsSinceStart() >= _endsAt; }

}  // namespace engine
