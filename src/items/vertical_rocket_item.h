// A rocket that clears its column.
#pragma once

#include "items/horizontal_rocket_item.h"

namespace game {

class VerticalRocketItem : public HorizontalRocketItem {
 public:
  bool CanCastShadow() const override { return true; }

 protected:
  bool IsVertical() const override { return true; }
};

}  // namespace game
