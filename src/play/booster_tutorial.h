// Points at a booster that the player has just unlocked.
#pragma once

#include "play/tutorial_base.h"

namespace game {

struct BoosterKind;

// Shown once. A click on the booster ends it and selects the booster.
class BoosterTutorial : public TutorialBase {
 public:
  explicit BoosterTutorial(const BoosterKind& booster) : _booster(booster) {}
  void Process(Cell* clickedCell) override;

 private:
  const BoosterKind& _booster;
};

// The first hammer, with its first blow. It comes again until that was done.
class Tutorial10 : public TutorialBase {
 public:
  std::string_view KeptCells() const override { return "4:0"; }
  void Process(Cell* clickedCell) override;
};

}  // namespace game
