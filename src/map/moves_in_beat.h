// Lets a thing on the map move with all others.
#pragma once

#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"

namespace game {

// Plays the next of its states with each beat (MapBeat), unless its animator plays something else.
class MovesInBeat : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  std::vector<std::string> States;
  engine::Link<engine::Node> While;  // only as long as this is there; may be left out

 private:
  void Move();
  size_t _next = 0;
};

}  // namespace game
