// The dialog in which a full star chest is opened.
#pragma once

#include "dialogs/tavo_chest_dialog.h"

namespace game {

// Stars beyond a full chest count for the next one.
class StarChestDialog : public TavoChestDialog {
 protected:
  Rewards PrepareRewards() const override;
  void ExecuteOpenChest(const Rewards& rewards) override;
};

}  // namespace game
