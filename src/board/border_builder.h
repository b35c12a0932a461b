// Draws the frame of a board.
#pragma once

namespace game {

class TessaryGrid;

struct BorderBuilder {
  // Gives the border pictures of all cells what they show, so that every gap and corner between cells is
  // drawn once, and removes those that show nothing. All cells must know whether they exist.
  static void Build(TessaryGrid& grid);
};

}  // namespace game
