// The special items that can be chosen before a level.
#pragma once

#include <array>
#include <vector>

#include "data/inventory_item_type.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

enum class ItemType;
class PrelevelDialogBooster;

// Base of the dialogs before a level and after a lost one. While the scene changes, it stays on the screen.
class BoosterSelectDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  bool ShouldBeClosedOnSceneChange() const override { return false; }

  void UpdateBoosterCounts();
  // What is chosen, as pieces of the board.
  std::vector<ItemType> PopulateSelectedSpecialItems() const;

  std::vector<engine::Link<PrelevelDialogBooster>> Boosters;
  engine::Link<engine::Label> Heading;  // above them; where they can't be locked, none is needed
  static constexpr std::array BoosterTypes{InventoryItemType::Rocket, InventoryItemType::Bomb,
                                           InventoryItemType::DiscoBall};

 protected:
  // Shows what the player has; all is locked until level 6 is won, and the heading says so.
  void InitBoosters();
  // Whether the player has a life to play with. Offers some if not: this dialog waits below with all that is
  // chosen, and comes back. `wish` is one of OutOfLivesDialog.
  static bool HasLife(const char* wish);
};

}  // namespace game
