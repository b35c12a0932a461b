// The steps of one tutorial.
#pragma once

#include <string_view>
#include <vector>

#include "engine/math.h"

namespace game {

class Cell;
class TessaryGrid;
class TutorialManager;

// Cells of a board, as text: "0-8:0,4" are columns 0 to 8 in rows 0 and 4; blanks part several such sets.
std::vector<Cell*> CellsAt(const TessaryGrid& grid, std::string_view places);

// A tap that is allowed, or a click on its panel, leads to the next step. Owned by the TutorialManager.
class TutorialBase {
 public:
  virtual ~TutorialBase() = default;

  // The cells that should stay as they are until the player comes to them: nothing else is put there at the
  // start while there is other room.
  virtual std::string_view KeptCells() const { return {}; }
  // Goes on to the next step, unless the tutorial takes no taps now and the step isn't forced.
  virtual void Next(Cell* clickedCell, bool forced);
  // Does what the step CurrentStep is about.
  virtual void Process(Cell* clickedCell) = 0;
  // It ends, or its level goes: puts back what it has lifted.
  virtual void PutBack() {}

  // The cells that can be tapped now.
  std::vector<Cell*> HighlightCells;
  int CurrentStep = 0;
  bool IsInteractable = true;
  TutorialManager* CurrentTutorialManager = nullptr;

 protected:
  TutorialManager& Manager() const { return *CurrentTutorialManager; }
  void CreateCells(std::string_view places);
  // Ends in the next frame; a tap until then does nothing.
  void RemoveTutorial();
  // Where a text stands free above the cells that can be tapped, or below them where it would cover the
  // goals.
  float GetHintY() const;

 private:
  bool CoversGoals(float hintY) const;
};

}  // namespace game
