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

// Base class of the dialogs before a level and after a loss, in which the player can select boosters. The
// dialog stays on the screen while the scene changes.
class BoosterSelectDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  bool ShouldBeClosedOnSceneChange() const override { return false; }

  void UpdateBoosterCounts();
  // Returns the types of the pieces that the selected items add to the board.
  std::vector<ItemType> PopulateSelectedSpecialItems() const;

  std::vector<engine::Link<PrelevelDialogBooster>> Boosters;
  engine::Link<engine::Label> Heading;  // text above the items; may be null
  static constexpr std::array BoosterTypes{InventoryItemType::Rocket, InventoryItemType::Bomb,
                                           InventoryItemType::DiscoBall};

 protected:
  // Returns the first level for which boosters can be selected. Until then, all of them are locked.
  static int UnlockLevel();
  // Shows how many items the player has. If they are still locked, the heading says so.
  void InitBoosters();
  // Returns whether the player has any lives left. If not, offers more lives in another dialog. When that
  // dialog closes, this dialog reappears with the same items selected, unless the player has gone to the
  // lives page. `refillStatus`: what the player needs a life for, OutOfLivesDialog::Play or
  // OutOfLivesDialog::TryAgain.
  static bool EnsureLife(const char* refillStatus);
};

}  // namespace game
