// The end of a won level: shows what it brought.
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

// Stays on the screen until the next scene is there.
class WinDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;

  // Called by the opener right after the dialog is shown. The stars fly in, unless the player has just seen
  // them.
  void Win(const LevelOutcome& outcome, bool starsWereSeen = false);
  // Leads to the map, or from the very first level into the second one.
  void ContinueButton();
  void Close() override { ContinueButton(); }
  bool CanCloseOnBlackPanelTouch() const override { return false; }
  bool ShouldBeClosedOnSceneChange() const override { return false; }

  engine::Link<engine::Label> TitleLabel, Score;
  // A place for each goal, from left to right, and its picture.
  std::vector<engine::Link<engine::Node>> Goals;
  std::vector<engine::Link<engine::Sprite>> GoalIcons;
  // The stars, and what sparks when they land.
  std::vector<engine::Link<engine::Node>> Stars;
  std::vector<engine::Link<engine::Effect>> StarParticles;
  // The wheel that turns in place of the buttons while the reward server is asked.
  engine::Link<engine::Node> Buttons, Loading;

  // The player goes on: nothing else can be chosen any more.
  bool IsLeaving() const { return _continued; }

 protected:
  // What it shows besides the stars.
  virtual void ShowResult(const LevelOutcome& outcome);
  // A video is seen, whose end claims the reward.
  void WaitForVideo();
  // Claims it so many times, also when the dialog has gone meanwhile.
  static void ClaimReward(engine::Ref<WinDialog> dialog, int multiple);
  // The reward server knows of the win.
  virtual void Paid() { Leave(); }
  void Leave();

 private:
  void ShowStars(int count, bool atOnce);
  engine::Tween LandStar(int index);
  void StartShines();
  void WaitUntilPaid();
  void ShowWaiting();

  int _levelNo = 0;
  bool _isTest = false;
  engine::Tween _winSequence;
  bool _continued = false, _sawVideo = false;
};

}  // namespace game
