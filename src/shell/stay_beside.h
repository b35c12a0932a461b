// Keeps a node beside another one, wherever that goes: it moves, or the window gets another size.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace game {

class StayBeside : public engine::Component {
 public:
  // Puts the node at that distance from the other one, in the units that the other one's place is measured
  // in, and keeps it there until it is put beside something else. Its own depth stays.
  static void Put(engine::Node& node, const engine::Node& other, engine::Vec3 distance);

  void OnFrame() override;

 private:
  engine::Ref<const engine::Node> _other;
  engine::Vec3 _distance{0, 0, 0};
};

}  // namespace game
