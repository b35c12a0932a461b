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

double Now() { return engine::Loop::Instance()->Now(); }

}  // namespace

void TimeToRead::Describe(engine::Fields& fields) { fields("Seconds", Seconds); }

bool TimeToRead::IsOver(const BaseButton& button) {
  const TimeToRead* time = button.Host().Get<TimeToRead>();
  return !time || Now() >= time->_since + time->Seconds;
}

void TimeToRead::BeginAnew() { _since = Now(); }

// Much of what comes into sight slides in.
void TimeToRead::OnFrame() {
  const engine::Vec3 place = Host().WorldPosition() - CameraHelper->Center;
  if (std::abs(place.x) > CameraHelper->Width / 2 || std::abs(place.y) > CameraHelper->Height / 2)
    BeginAnew();
}

}  // namespace game
