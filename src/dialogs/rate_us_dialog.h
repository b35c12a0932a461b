// Asks the player to rate the game in the store.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace game {

class RateUsDialog : public SimpleDialog {
 public:
  // Whether to ask after that level: it is one of a few, the player was neither asked after it nor has rated,
  // and the store can be reached.
  static bool ShouldDisplayRateUsForLevel(int level);
  static bool IsInRateLevels(int level);
  // The player is asked after that level now.
  static void RateUsDisplayedForLevel(int level);

  void Describe(engine::Fields& fields) override;
  // Opens the game's page in the store, and never asks again.
  virtual void OnRateClick();
  void OnDialogClosed() override;

  // Runs once it is closed.
  std::function<void()> OnClose;

 protected:
  void Rate(bool opensStore);

 private:
  static bool CanRate();  // the store has a page of the game, or the device asks by itself
};

}  // namespace game
