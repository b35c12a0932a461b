// The chest that the stars of won levels have filled.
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
