// Points at a booster that the player has just unlocked.
#pragma once

#include "data/keys.h"
#include "play/tutorial_base.h"

namespace game {

// Shown once. A click on the booster ends it and selects the booster.
class BoosterTutorial : public TutorialBase {
 public:
  struct Content {
    int Level;
    int BoosterId;  // its place in the bar
    StoredKey CompleteKey;
  };
  explicit BoosterTutorial(const Content& content) : _content(content) {}
  void Process(Cell* clickedCell) override;

 private:
  const Content& _content;
};

// The first hammer, with its first blow. It comes again until that was done.
class Tutorial10 : public TutorialBase {
 public:
  std::string_view KeptCells() const override { return "4:0"; }
  void Process(Cell* clickedCell) override;
};

}  // namespace game
