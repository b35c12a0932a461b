// Data that belongs to a single attempt at a level.
#pragma once

#include "engine/component.h"
#include "engine/node.h"

namespace game {

// Returns the node of the level being played, or null.
engine::Node* CurrentLevelNode();

// Base class of registries and counters that start empty in each attempt, such as those of generators and
// bubbles. These components are attached to the level's node and destroyed with it, so they need no reset.
//   class BubbleController : public PerLevel<BubbleController> { … };
template <class T>
class PerLevel : public engine::Component {
 public:
  // Returns the instance of the current attempt, which is created on first use. Returns null if no level is
  // being played.
  static T* Instance() {
    engine::Node* node = CurrentLevelNode();
    return node ? &node->GetOrAdd<T>() : nullptr;
  }
};

}  // namespace game
