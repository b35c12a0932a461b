// Lives and coins for videos, in cash mode.
#pragma once

#include "engine/routine.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Label;
}

namespace game {

// The player has no life to play with. Shows when the next one comes.
class OutOfLiivesInCashMapDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnEnabled() override;

  engine::Link<engine::Label> lifeCountText, timeLeftText, titleText, addLifeCountText, addLifeCountLimitText,
      residueNumText;
  // The offer, and what stands in its place when no more videos are allowed today.
  engine::Link<engine::Node> showAD, limitShowAD;

 private:
  engine::Routine ShowLives();
  void ShowVideos();
};

// The player lacks coins.
class BuyCoinInCashMapDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
};

}  // namespace game
