// The special items that can be chosen before a level.
#pragma once

#include <vector>

#include "dialogs/simple_dialog.h"
#include "engine/per_run.h"
#include "items/item_types.h"

namespace game {

class BoosterSelectDialog : public SimpleDialog {
 public:
  // What was chosen for the next level: rockets, bombs and disco balls. The level builder takes it away.
  static inline engine::PerRun<std::vector<ItemType>> LatestSelectedItems;
};

}  // namespace game
