// Points at a booster that the player has just unlocked.
#pragma once

#include "play/tutorial_base.h"

namespace game {

struct BoosterKind;

// Points at a booster that has just been unlocked. Shown once. A click on the booster ends the tutorial and
// selects the booster.
class BoosterTutorial : public TutorialBase {
 public:
  explicit BoosterTutorial(const BoosterKind& booster) : _booster(booster) {}
  void Process(Cell* clickedCell) override;

 private:
  const BoosterKind& _booster;
};

// Level 10. Introduces the hammer and lets the player use it. Shown in every attempt until they have used it,
// but only if they own a hammer.
class Tutorial10 : public TutorialBase {
 public:
  std::string_view ReservedCells() const override { return "4:0"; }
  void Process(Cell* clickedCell) override;

 private:
  void PointAtHammer();
  void PointAtTarget();
};

}  // namespace game
