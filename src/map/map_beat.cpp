#include "map/map_beat.h"

#include "engine/backdrop.h"
#include "engine/loop.h"

namespace game {
namespace {

const engine::Register<MapBeat> registered{"MapBeat"};

constexpr float Length = 7.2f;  // of which things move for 2.4

}  // namespace

void MapBeat::OnFrame() {
  if (engine::Backdrop::Waits(Host())) return;
  _left -= engine::StepSeconds;
  if (_left > 0) return;
  _left += Length;
  Begins.Raise();
}

}  // namespace game
