// Dialogs that offer lives or coins for watching a video, in cash mode.
#pragma once

#include "engine/routine.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Lets the player watch a video to get lives. Counts down to the next life.
class OutOfLiivesInCashMapDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnEnabled() override;

  engine::Link<engine::Label> lifeCountText, timeLeftText, titleText, addLifeCountText, addLifeCountLimitText,
      residueNumText;
  // The offer, and its replacement when no more videos are allowed today.
  engine::Link<engine::Node> showAD, limitShowAD;

 private:
  engine::Routine ShowCountdown();
  void ShowVideosLeft();
};

// Lets the player watch a video to get coins.
class BuyCoinInCashMapDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
