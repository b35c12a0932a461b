// Dialogs that offer lives or coins for watching a video, in cash mode.
#pragma once

#include "engine/routine.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Lets a player who is out of lives watch a video to get some. Counts down to the next life.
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
  engine::Routine ShowLives();
  void ShowVideosLeft();
};

// Lets a player who doesn't have enough coins watch a video to get some.
class BuyCoinInCashMapDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
