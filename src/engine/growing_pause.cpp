#include "engine/growing_pause.h"

#include <algorithm>

#include "engine/chance.h"
#include "engine/clock.h"

namespace engine {

void GrowingPause::Begin() {
  _end = Clock::Current().SinceStart() + _next * double(Chance::Looks().Range(0.5f, 1.5f));
  _next = std::min(_next * 2, 40.0);
}

bool GrowingPause::IsOver() const { return Clock::Current().SinceStart() >= _end; }

}  // namespace engine
