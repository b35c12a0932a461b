#include "items/pinata_item.h"

namespace game {

static const engine::Register<PinataItem> registered{"PinataItem"};

}  // namespace game
