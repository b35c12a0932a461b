// Touchable areas.
#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"

namespace engine {

// A touchable box in its node's own space. The node's tag decides which class handles its touches, and may
// change at runtime.
// In templates: "box": { "size": [2, 1], "offset": [0, 0] }
class BoxCollider : public Component {
 public:
  Vec2 Size{1, 1};
  Vec2 Offset{0, 0};

  void Describe(Fields& fields) override;
  void OnEnabled() override;
  void OnDisabled() override;
  bool Contains(Vec2 world) const;

  // Returns the frontmost box that covers this position in the world and has one of these tags, or null.
  // Boxes are compared by z (smaller is in front), then by layer, order and position in the tree. The tag ""
  // matches boxes without a tag. Ignores boxes that aren't live (see IsLive), and areas hidden by a ClipArea.
  static BoxCollider* At(Vec2 world, std::initializer_list<std::string_view> tags);
};

}  // namespace engine
