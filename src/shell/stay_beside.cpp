#include "shell/stay_beside.h"

#include "engine/node.h"

namespace game {

void StayBeside::Put(engine::Node& node, const engine::Node& other, engine::Vec3 distance) {
  auto* beside = node.Get<StayBeside>();
  if (!beside) beside = &node.Add<StayBeside>();
  beside->_other = other;
  beside->_distance = distance;
  beside->OnFrame();
}

void StayBeside::OnFrame() {
  if (!_other) return;
  const engine::Vec3 position = _other->Position() + _distance;
  const engine::Vec3 world = _other->Parent() ? _other->Parent()->ToWorld(position) : position;
  Host().SetWorldPosition({world.x, world.y, Host().WorldPosition().z});
}

}  // namespace game
