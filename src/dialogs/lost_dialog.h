// The dialog after a lost level: the player can try again or return to the map.
#pragma once

#include "dialogs/booster_select_dialog.h"

namespace engine {
class Label;
}

namespace game {

class Level;

class LostDialog : public BoosterSelectDialog {
 public:
  // Shows the dialog as soon as no other dialog is in front. The league has its own version of the dialog.
  static void Show(Level& level);

  void Describe(engine::Fields& fields) override;
  // Fills in the dialog. Call this right after showing it.
  void SetContent(Level& level);

  // Restarts the level. If the player has no lives left, offers more lives instead.
  void OnRetryClicked();
  // Goes to the map. If the player has chosen to try again, only closes the dialog.
  void Close() override;
  void OnDialogClosed() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  engine::Link<engine::Label> TitleLabel;

 private:
  void LeaveForMap();

  engine::Ref<Level> _currentLevel;
  bool _retry = false;
  bool _isLeaving = false;
};

}  // namespace game
