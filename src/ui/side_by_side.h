// Several things as one group in the middle.
#pragma once

#include "engine/component.h"

namespace game {

// Lines up the pictures and words on its child nodes from left to right, whatever the words are: "Refill",
// a coin and a price. Children that are switched off take no place.
class SideBySide : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDrawTree(engine::Painter& painter) override;

  float Gap = 0.15f;
  // What doesn't fit is made smaller as a whole; 0 is no limit.
  float Width = 0;
};

}  // namespace game
