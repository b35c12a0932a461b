// A goal in the top panel.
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

// Its picture, how many pieces it still needs, and the check mark in place of the number when it is done.
class TopPanelGoalUI : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // What stands for the number of an open goal. Of some goals none is there at first: "?" until some come.
  static std::string CountOfOpen(int count) { return count > 0 ? std::to_string(count) : "?"; }

  // Shows a goal of a new attempt. With four of them the check mark is smaller and lower.
  void Init(const Goal& source, bool shouldScaleDown);
  // At 0 the check mark comes, unless it is left out, as soon as nothing flies here any more.
  void UpdateGoalCount(int count, bool skipCheckAnimation);

  // One more piece flies here.
  void IncreaseActiveCollectAnimationtCount() { ++_collectActiveAnimationCounter; }
  int GetActiveCollectAnimationsCount() const { return _collectActiveAnimationCounter; }
  // It has arrived.
  void PlayGoalCollectHit();

  // The scale in the world at which a picture of one cell lies exactly over the goal's.
  float WorldScaleOfImage() const;

  engine::Link<engine::Sprite> GoalImage;
  engine::Link<engine::Label> CountText;
  engine::Link<engine::Node> CheckImage;
  engine::Link<engine::Effect> CheckParticle, RingParticle, StarParticle;

 private:
  void ShowCount();
  engine::Routine PlayGoalCheckAnimation();

  float _initialScale = 1;    // of the picture in the template
  float _goalImageScale = 1;  // and when it is at rest
  float _checkScale = 1;
  float _checkY = 0;
  int _collectActiveAnimationCounter = 0;
  bool _played = false;  // the check mark is there, or on its way
  engine::Tween _hitAnimation;
};

}  // namespace game
