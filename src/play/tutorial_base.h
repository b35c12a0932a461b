// Base class of the tutorials in levels.
#pragma once

#include <string_view>
#include <vector>

#include "engine/math.h"

namespace game {

class Cell;
class TessaryGrid;
class TutorialManager;

// Returns the cells at `cellRanges`: "0-8:0,4" means columns 0 to 8 in rows 0 and 4. Several such sets are
// separated by spaces.
std::vector<Cell*> CellsAt(const TessaryGrid& grid, std::string_view cellRanges);

// Base class of tutorials. Each tap that the tutorial allows leads to the next step. Owned by the
// TutorialManager.
class TutorialBase {
 public:
  virtual ~TutorialBase() = default;

  // Returns the cells whose pieces the tutorial needs. Special items that the player has chosen before the
  // level are placed elsewhere if there is room.
  virtual std::string_view ReservedCells() const { return {}; }
  // Moves on to the next step. Does nothing if the tutorial isn't accepting taps, unless `forced` is set.
  virtual void Next(Cell* clickedCell, bool forced);
  // Shows the current step. `clickedCell`: the cell that the player tapped to reach this step, or null.
  virtual void Process(Cell* clickedCell) = 0;
  // Called when the tutorial ends or its level is destroyed. Undoes the tutorial's changes.
  virtual void CleanUp() {}

  // Cells that can be tapped now.
  std::vector<Cell*> HighlightCells;
  int CurrentStep = 0;
  bool IsInteractable = true;
  TutorialManager* CurrentTutorialManager = nullptr;

 protected:
  TutorialManager& Manager() const { return *CurrentTutorialManager; }
  void CreateCells(std::string_view cellRanges);
  // Ends the tutorial in the next frame. Taps are ignored until then.
  void RemoveTutorial();
  // Returns the vertical position for the tutorial's text: above the cells that can be tapped or, if the text
  // would cover the goals there, below these cells.
  float GetTextY() const;

 private:
  bool CoversGoals(float textY) const;
};

}  // namespace game
