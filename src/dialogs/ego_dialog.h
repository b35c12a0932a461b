// Offers more moves when they are spent.
#pragma once

#include <vector>

#include "dialogs/simple_dialog.h"
#include "engine/per_run.h"
#include "items/item_types.h"

namespace game {

class Level;

class EgoDialog : public SimpleDialog {
 public:
  // There are so many steps, each with a template of its own; later offers repeat the last one.
  static constexpr int StepCount = 5;
  // Fills in the offer with that number, counted from 1. Called by the opener right after the dialog is
  // shown.
  void SetLevel(Level& level, int index, bool shouldCheckFreeEgo);
  // What the level places on the board when it goes on.
  static inline engine::PerRun<std::vector<ItemType>> EGOItems;
};

}  // namespace game
