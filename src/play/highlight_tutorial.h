// Explains a new piece in one sentence, while it stays bright on a dark board.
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

// Any tap that is allowed ends it: on a bright cell, which is also a move, on its button or on the dark.
class HighlightTutorial : public TutorialBase {
 public:
  struct Content {
    int Level;
    std::string_view Cells;       // that can be tapped; the dark has holes there, unless they are the Items
    engine::Vec2 DialogPosition;  // of the text
    std::string_view Items = {};  // pieces above the dark
    ItemType Target{};            // what is explained: all other pieces there turn grey
  };
  explicit HighlightTutorial(const Content& content) : _content(content) {}

  std::string_view KeptCells() const override { return _content.Cells; }
  void Process(Cell* clickedCell) override;
  void PutBack() override;

 protected:
  virtual void Show();

 private:
  void TurnOthersGrey();

  const Content& _content;
  // Of the pieces that were turned grey: a move may take them elsewhere, or into their pool.
  std::vector<engine::Link<engine::Sprite>> _greySprites;
};

// Points at its button for those who have never seen one.
class Tutorial6 : public HighlightTutorial {
 public:
  using HighlightTutorial::HighlightTutorial;

 protected:
  void Show() override;
};

}  // namespace game
