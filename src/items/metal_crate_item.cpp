#include "items/metal_crate_item.h"

namespace game {

static const engine::Register<MetalCrateItem> registered{"MetalCrateItem"};

}  // namespace game
