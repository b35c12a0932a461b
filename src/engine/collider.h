// What can be touched.
#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

// A touchable box in its node's own space. The node's tag tells whom a touch is meant for, and may change.
// In templates: "box": { "size": [2, 1], "offset": [0, 0] }
class Box : public Component {
 public:
  Vec2 Size{1, 1};
  Vec2 Offset{0, 0};

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;
  // Whether the box, as it lies in the world, covers the point.
  bool Covers(Vec2 world) const;

  // The live box with one of these tags at that point of the world that is nearest to the camera (smallest z;
  // at equal z the one drawn last: layer, order, then the later one in the tree), or none. "" stands for
  // boxes without a tag: whoever names it, too, hears of what covers the others. What a ClipArea cuts off
  // isn't there.
  static Box* At(Vec2 world, std::initializer_list<std::string_view> tags);
};

}  // namespace engine
