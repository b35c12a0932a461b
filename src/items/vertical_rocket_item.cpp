#include "items/vertical_rocket_item.h"

namespace game {

static const engine::Register<VerticalRocketItem> registered{"VerticalRocketItem"};

}  // namespace game
