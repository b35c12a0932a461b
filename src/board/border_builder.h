// Draws the frame around a board.
#pragma once

namespace game {

class TessaryGrid;

struct BorderBuilder {
  // Sets the border pictures of all cells and removes the unused ones. Every edge and every corner between
  // cells is drawn exactly once. Call this after Cell::Exists has been assigned in all cells.
  static void Build(TessaryGrid& grid);
};

}  // namespace game
