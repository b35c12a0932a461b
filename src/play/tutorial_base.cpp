#include "play/tutorial_base.h"

#include <algorithm>
#include <cassert>

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/format.h"
#include "engine/node.h"
#include "play/tessary_top_panel.h"
#include "play/tutorial_manager.h"

namespace game {
namespace {

// Distance from the middle of a tutorial's text to the highlighted cells if the text is above them
// (`DistanceAboveCells`) or below them (`DistanceBelowCells`). Below the cells, there must be room for the
// finger that points at them.
constexpr float DistanceAboveCells = 1.8f, TextHalfHeight = 1.1f, DistanceBelowCells = 3.3f;
constexpr float GoalPlateHalfHeight = 0.8f;

// Splits the text at each separator. Leaves out empty parts.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    const std::string_view part = text.substr(0, text.find(separator));
    if (!part.empty()) parts.push_back(part);
    text.remove_prefix(std::min(part.size() + 1, text.size()));
  }
  return parts;
}

// Reads "0-2,5" as 0, 1, 2 and 5.
std::vector<int> ParseRanges(std::string_view text) {
  std::vector<int> numbers;
  for (const std::string_view range : Split(text, ',')) {
    const size_t dash = range.find('-');
    const int first = engine::ToNumber<int>(range.substr(0, dash)).value_or(0);
    const int last =
        dash == range.npos ? first : engine::ToNumber<int>(range.substr(dash + 1)).value_or(first);
    for (int number = first; number <= last; ++number) numbers.push_back(number);
  }
  return numbers;
}

}  // namespace

// Reads sets of cells, such as "0-8:0,4 3:1": columns, a colon and rows.
std::vector<Cell*> CellsAt(const TessaryGrid& grid, std::string_view cellRanges) {
  std::vector<Cell*> cells;
  for (const std::string_view set : Split(cellRanges, ' ')) {
    const size_t colon = set.find(':');
    assert(colon != set.npos);
    for (const int x : ParseRanges(set.substr(0, colon)))
      for (const int y : ParseRanges(set.substr(colon + 1)))
        if (Cell* cell = grid.At(x, y); cell && cell->Exists) cells.push_back(cell);
  }
  return cells;
}

void TutorialBase::Next(Cell* clickedCell, bool forced) {
  if (!IsInteractable && !forced) return;
  ++CurrentStep;
  Process(clickedCell);
}

void TutorialBase::CreateCells(std::string_view cellRanges) {
  HighlightCells = CellsAt(*LevelBuilder::ActiveLevel()->CurrentGrid, cellRanges);
}

void TutorialBase::RemoveTutorial() {
  IsInteractable = false;
  Manager().RemoveLater();
}

float TutorialBase::GetTextY() const {
  int highest = 0, lowest = MaxBoardSize;
  for (const Cell* cell : HighlightCells) {
    highest = std::max(highest, cell->Y);
    lowest = std::min(lowest, cell->Y);
  }
  const float above = float(highest) + DistanceAboveCells;
  return CoversGoals(above) ? float(lowest) - DistanceBelowCells : above;
}

// Whether text at this height would cover the goals in the top panel.
bool TutorialBase::CoversGoals(float textY) const {
  const TessaryTopPanel* panel = Manager().TopPanel();
  if (!panel) return false;
  const engine::Node& goals = *panel->GoalPanelReference;
  const float edge = goals.Parent()->ToWorld(goals.Position() - engine::Vec3(0, GoalPlateHalfHeight, 0)).y;
  return Manager().Host().ToWorld({0, textY + TextHalfHeight, 0}).y > edge;
}

}  // namespace game
