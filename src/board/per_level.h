// What is kept for one attempt at a level.
#pragma once

#include "engine/component.h"
#include "engine/node.h"

namespace game {

// The node of the level being played, or none.
engine::Node* CurrentLevelNode();

// Base of registries and counts that start empty in each attempt: generators, collectors, bubbles, the birds
// sent so far. They sit beside the level and go with it, so nobody has to reset them.
//   class BubbleController : public PerLevel<BubbleController> { … };
template <class T>
class PerLevel : public engine::Component {
 public:
  // Made on first use; none while no level is played.
  static T* Instance() {
    engine::Node* node = CurrentLevelNode();
    return node ? &node->GetOrAdd<T>() : nullptr;
  }
};

}  // namespace game
