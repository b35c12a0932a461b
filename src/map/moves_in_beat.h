// Animates an icon or button on the map at each beat (see MapBeat).
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"

namespace game {

// At each beat (MapBeat), plays the next of the animations in States, unless the animator is busy.
class MovesInBeat : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  std::vector<std::string> States;
  engine::Link<engine::Node> While;  // animations only start while this node is active; may be null

 private:
  void Move();
  size_t _next = 0;
};

}  // namespace game
