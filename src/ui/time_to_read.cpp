#include "ui/time_to_read.h"

#include <cmath>

#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "shell/camera_helper.h"
#include "ui/base_button.h"

namespace game {
namespace {

const engine::Register<TimeToRead> registered{"TimeToRead"};

constexpr float MaxMovementPerFrame = 1;  // in units; a list hardly ever scrolls this fast

double Now() { return engine::Loop::Instance()->Now(); }

}  // namespace

void TimeToRead::Describe(engine::Fields& fields) { fields("Seconds", Seconds); }

bool TimeToRead::IsOver(const BaseButton& button) {
  const TimeToRead* time = button.Host().Get<TimeToRead>();
  return !time || Now() >= time->_restartedAt + time->Seconds;
}

void TimeToRead::Restart() { _restartedAt = Now(); }

// Restarts the waiting time while the button is outside the screen or moving fast, because the player can't
// read it then.
void TimeToRead::OnFrame() {
  const engine::Vec2 position(Host().WorldPosition() - CameraHelper->Center);
  const bool isOutside =
      std::abs(position.x) > CameraHelper->Width / 2 || std::abs(position.y) > CameraHelper->Height / 2;
  if (isOutside) return Restart();
  const float movement = glm::distance(position, _lastPosition);
  _lastPosition = position;
  if (movement > MaxMovementPerFrame) Restart();
}

}  // namespace game
