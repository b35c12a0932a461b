// The dialog in which a full star chest is opened.
#pragma once

#include "dialogs/tavo_chest_dialog.h"

namespace game {

// Opens the full star chest. Stars that don't fit into the chest count towards the next one.
class StarChestDialog : public TavoChestDialog {
 protected:
  Rewards PrepareRewards() const override;
  void ExecuteOpenChest(const Rewards& rewards) override;
};

}  // namespace game
