// The steps of one tutorial.
#pragma once

#include <vector>

namespace game {

class Cell;
class TutorialManager;

// A tap that is allowed, or a click on its panel, leads to the next step.
class TutorialBase {
 public:
  virtual ~TutorialBase() = default;

  // It begins: fills in its texts and cells.
  virtual void Init(TutorialManager& manager) { CurrentTutorialManager = &manager; }
  // Goes on to the next step, unless the tutorial takes no taps now and the step isn't forced.
  virtual void Next(Cell* clickedCell, bool forced);
  // Does what the step CurrentStep is about.
  virtual void Process(Cell* clickedCell) = 0;

  // The cells that can be tapped. They are known as soon as the tutorial is chosen, so that nothing else is
  // put there.
  std::vector<Cell*> HighlightCells;
  int CurrentStep = 0;
  bool IsInteractable = true;
  TutorialManager* CurrentTutorialManager = nullptr;  // owns the tutorial
};

}  // namespace game
