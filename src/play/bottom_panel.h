// The bar below the board, which makes room for an advert.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

class BottomPanel : public engine::Component, public engine::SingleInstance<BottomPanel> {
 public:
  void OnStart() override;
  // Puts it at that place of the world; below a board that leaves room, a little higher.
  void ChangeBottomPanlePosition(engine::Vec3 position);
  // Its place without an advert.
  engine::Vec3 BottomDefaultPosition{0, 0, 0};
};

}  // namespace game
