// Slot of the top panel that shows the progress of one goal.
#pragma once

#include <string>

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace engine {
class Effect;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class Goal;

// Shows the goal's picture and the number of pieces still needed, or a check mark once the goal has been met.
class TopPanelGoalUI : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Returns the text for the number of pieces that a goal still needs. Some goals start at 0 because their
  // pieces appear only during play; they show "?" until then.
  static std::string GoalCountText(int count) { return count > 0 ? std::to_string(count) : "?"; }

  // Shows a goal of a new attempt. `shouldScaleDown`: true if there are four goals, so that the check mark is
  // smaller and higher.
  void Init(const Goal& source, bool shouldScaleDown);
  // Shows the number of pieces still needed. At 0, a check mark appears as soon as no more pieces are flying
  // to this goal. `skipCheckAnimation`: shows no check mark.
  void UpdateGoalCount(int count, bool skipCheckAnimation);

  // Called when another piece starts to fly to this goal.
  void IncreaseActiveCollectAnimationtCount() { ++_flyingPieceCount; }
  int GetActiveCollectAnimationsCount() const { return _flyingPieceCount; }
  // Called when a piece has been counted towards this goal.
  void PlayGoalCollectHit();

  // Returns the world scale at which a cell-sized picture exactly covers the goal's picture.
  float WorldScaleOfImage() const;

  engine::Link<engine::Sprite> GoalImage;
  engine::Link<engine::Label> CountText;
  engine::Link<engine::Node> CheckImage;
  engine::Link<engine::Effect> CheckParticle, RingParticle, StarParticle;

 private:
  void ShowCount();
  engine::Routine PlayGoalCheckAnimation();

  float _initialScale = 1;    // scale of the picture in the template
  float _goalImageScale = 1;  // scale of the picture at rest
  float _checkScale = 1;
  float _checkY = 0;
  int _flyingPieceCount = 0;  // pieces on their way to this goal
  bool _isChecked = false;    // the check mark is visible or will appear soon
  engine::Tween _hitAnimation;
};

}  // namespace game
