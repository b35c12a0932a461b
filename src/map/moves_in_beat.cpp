#include "map/moves_in_beat.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "map/map_beat.h"

namespace game {
namespace {
const engine::Register<MovesInBeat> registered{"MovesInBeat"};
}

void MovesInBeat::Describe(engine::Fields& fields) {
  fields("States", States);
  fields("While", While);
}

void MovesInBeat::OnStart() {
  if (MapBeat* beat = Host().GetInParents<MapBeat>()) beat->OnBeat.Subscribe(*this, [this] { Move(); });
}

void MovesInBeat::Move() {
  auto& animator = *Host().Get<engine::Animator>();
  if (!IsLive() || animator.IsPlaying() || (While && !While->Active())) return;
  animator.Play(States[_next++ % States.size()]);
}

}  // namespace game
