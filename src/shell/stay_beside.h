// Keeps a node beside another one, even if that node moves or the window is resized.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"

namespace game {

class StayBeside : public engine::Component {
 public:
  // Places `node` at `distance` from `other`, and keeps it there until the next call. The distance is in the
  // local units of `other`'s parent. The node's own depth doesn't change.
  static void Put(engine::Node& node, const engine::Node& other, engine::Vec3 distance);

  void OnFrame() override;

 private:
  engine::Ref<const engine::Node> _other;
  engine::Vec3 _distance{0, 0, 0};
};

}  // namespace game
