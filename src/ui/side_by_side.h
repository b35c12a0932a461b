// Centres several pictures and labels side by side as one group.
#pragma once

#include "engine/component.h"

namespace game {

// Lines up the pictures and labels on its child nodes from left to right, for example "Refill", a coin and a
// price. The labels may have any length. Inactive children take up no space.
class SideBySide : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDrawTree(engine::Painter& painter) override;

  float Gap = 0.15f;
  // Maximum width. A wider group is scaled down as a whole. 0: no limit.
  float Width = 0;
};

}  // namespace game
