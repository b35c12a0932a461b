// Asks the player to rate the game in the store.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace game {

class RateUsDialog : public SimpleDialog {
 public:
  // Whether to ask for a rating after this level. Only certain levels count. The player must not have rated
  // the game yet, nor have been asked after this level or a later one, and the store must be available.
  static bool ShouldDisplayRateUsForLevel(int level);
  static bool IsInRateLevels(int level);
  // Records that the player has been asked for a rating after this level, so that they aren't asked twice.
  static void RateUsDisplayedForLevel(int level);

  void Describe(engine::Fields& fields) override;
  // Opens the game's page in the store and closes the dialog. The player is never asked for a rating again.
  virtual void OnRateClick();
  void OnDialogClosed() override;

  std::function<void()> OnClose;

 protected:
  void RateAndClose(bool opensStore);

 private:
  static bool CanRate();  // needs a page in the store, or the device's own rating dialog
};

}  // namespace game
