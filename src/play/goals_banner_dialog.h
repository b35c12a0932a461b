// Shows the goals at the beginning of a level.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class Goal;

// A small car pulls in a banner with the goals, waits for a second, and pulls the banner out again. Then the
// level begins.
class GoalsBannerDialog : public SimpleDialog, public engine::SingleInstance<GoalsBannerDialog> {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void PlayDialogInAnimation() override;
  void OnFrame() override;
  engine::Tween PlayDialogOutAnimation() override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return false; }
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  // Call PrepareGoals and AfterExit right after showing the dialog. PrepareGoals fills in the goals and
  // leaves out those that don't fit on the banner. AfterExit sets the action to run after the banner.
  void PrepareGoals(const std::vector<Goal>& goals);
  void AfterExit(std::function<void()> action) { _actionToExecute = std::move(action); }
  // Ends the banner early. Players who have never won a level can't skip it.
  void SkipAnimation();

  engine::Link<engine::Node> Background, Tessary;  // the banner and the car
  engine::Link<engine::Sprite> Panel;              // extends beyond both edges of the screen
  std::vector<engine::Link<engine::Node>> Goals;
  std::vector<engine::Link<engine::Sprite>> GoalIcons;
  std::vector<engine::Link<engine::Label>> TextGoals;

 private:
  engine::Routine PlayBanner();
  engine::Sequence DriveOut(engine::Ease ease);

  engine::RoutineHandle _bannerRoutine;
  engine::Tween _bannerAnimation;
  std::function<void()> _actionToExecute;
  bool _skipRequested = false;
};

}  // namespace game
