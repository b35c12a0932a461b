// Explains a new piece in a short text and highlights it on the dimmed board.
#pragma once

#include <string>
#include <vector>

#include "engine/object.h"
#include "play/tutorial_base.h"

namespace engine {
class Sprite;
}

namespace game {

enum class ItemType;

// A tutorial with a single step, which ends at the first allowed tap. The player can tap a highlighted cell
// (the board then reacts as usual), the button below the text or the dimmed area.
class HighlightTutorial : public TutorialBase {
 public:
  struct Content {
    int Level;
    std::string_view Cells;       // can be tapped; cut out of the dark overlay unless equal to Items
    engine::Vec2 DialogPosition;  // of the text
    std::string_view Items = {};  // pieces drawn above the dark overlay
    ItemType Target{};            // type to explain; other types in Cells turn grey
  };
  explicit HighlightTutorial(const Content& content) : _content(content) {}

  std::string_view ReservedCells() const override { return _content.Cells; }
  void Process(Cell* clickedCell) override;
  void CleanUp() override;

 protected:
  virtual void Show();

 private:
  void TurnOthersGrey();

  const Content& _content;
  // Sprites of the pieces that were turned grey. The pieces may have moved or returned to their pool since
  // then.
  std::vector<engine::Link<engine::Sprite>> _greySprites;
};

// Explains balloons. Also points an arrow at the button that ends the tutorial.
class Tutorial6 : public HighlightTutorial {
 public:
  using HighlightTutorial::HighlightTutorial;

 protected:
  void Show() override;
};

}  // namespace game
