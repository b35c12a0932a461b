// The dialog that shows the result of a won level.
#pragma once

#include <vector>

#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace engine {
class Effect;
class Label;
class Sprite;
}  // namespace engine

namespace game {

struct LevelOutcome;

// Shows the goals, the stars and a button to continue. Stays on the screen until the next scene is loaded.
class WinDialog : public SimpleDialog {
 public:
  // Shows the dialog for the outcome. The league and paid levels have their own versions of the dialog.
  static void Show(const LevelOutcome& outcome, bool starsWereSeen);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogOutFast() override;

  // Fills in the dialog. Call this right after showing it. The stars fly in, unless the player has just seen
  // them.
  void Win(const LevelOutcome& outcome, bool starsWereSeen = false);
  // Opens the map. After the very first level, opens the second one instead.
  void ContinueButton();
  void Close() override { ContinueButton(); }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool ShouldBeClosedOnSceneChange() const override { return false; }

  engine::Link<engine::Label> TitleLabel, Score;
  // Slots for the goals, from left to right, and the picture in each slot.
  std::vector<engine::Link<engine::Node>> Goals;
  std::vector<engine::Link<engine::Sprite>> GoalIcons;
  // The stars, and the effect that plays when each star lands.
  std::vector<engine::Link<engine::Node>> Stars;
  std::vector<engine::Link<engine::Effect>> StarParticles;
  // The buttons, and the loading icon that replaces them while a request to the reward server is pending.
  engine::Link<engine::Node> Buttons, Loading;

  // Whether the player is already leaving. If so, they can't choose anything else.
  bool IsLeaving() const { return _isLeaving; }

 protected:
  // Shows the score and the goals.
  virtual void ShowResult(const LevelOutcome& outcome);
  // Called when a video has started. The reward is claimed when the video ends; until then, the player can't
  // choose anything else.
  void OnVideoStarted();
  // Claims the reward, multiplied by `multiple`, even if the dialog is removed in the meantime.
  static void ClaimReward(engine::Ref<WinDialog> dialog, int multiple);
  // Called when the reward server has counted the win.
  virtual void OnRewardClaimed() { Leave(); }
  void Leave();

 private:
  void ShowStars(int count, bool immediately);
  engine::Tween LandStar(int index);
  void StartShines();
  void ShowLoadingIconLater();
  void ShowLoadingIcon();
  void LoadNextScene();

  int _levelNo = 0;
  bool _isTest = false;
  engine::Tween _winSequence;
  bool _isLeaving = false, _hasWatchedVideo = false;
};

}  // namespace game
