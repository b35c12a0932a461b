// Tutorials that guide the player through the first levels tap by tap.
#pragma once

#include <span>
#include <string>

#include "engine/math.h"
#include "play/tutorial_base.h"

namespace game {

// Base class of tutorials that guide the player tap by tap.
class ScriptedTutorial : public TutorialBase {
 protected:
  // Highlights the cells to be tapped. Once the player has seen the effect of the previous tap, also shows a
  // finger and a text. If the y of `textPosition` is 0, the height of the text is chosen to fit the cells.
  void ShowTapHint(const std::string& term, std::string_view cells, engine::Vec2 finger,
                   engine::Vec2 textPosition = {3, 0});
  // Waits until the special item that the last tap created has come to rest, then shows the finger on it.
  void PointAtSpecialItem(const std::string& term, Cell& tappedCell, engine::Vec2 textPosition);
  // Explains the goals of the level.
  void ExplainGoals();
  void HideAll();
};

// Level 1: tapping a group. Level 2: five cubes make a rocket.
class TapTutorial : public ScriptedTutorial {
 public:
  struct Step {
    const char* Term;
    std::string_view Cells;  // empty: the player fires the special item that the last tap created
    engine::Vec2 Finger = {0, 0};
  };
  explicit TapTutorial(std::span<const Step> steps) : _steps(steps) {}
  std::string_view ReservedCells() const override { return "0-8:0-8"; }
  void Process(Cell* clickedCell) override;

 private:
  std::span<const Step> _steps;
};

// Levels 3 and 4: seven and nine cubes make a bomb and a disco ball, which the player fires immediately.
class SpecialItemTutorial : public ScriptedTutorial {
 public:
  struct Content {
    int Level;
    std::string_view Cells;
    engine::Vec2 FirstTextPosition, SecondTextPosition;  // positions of the texts
  };
  explicit SpecialItemTutorial(const Content& content) : _content(content) {}
  std::string_view ReservedCells() const override { return _content.Cells; }
  void Process(Cell* clickedCell) override;

 private:
  const Content& _content;
};

// Level 5: combining a rocket and a disco ball.
class Tutorial5 : public ScriptedTutorial {
 public:
  std::string_view ReservedCells() const override { return "3-4:4"; }
  void Process(Cell* clickedCell) override;
};

// Level 9: ducks, which have to reach the bottom of the board.
class Tutorial9 : public ScriptedTutorial {
 public:
  std::string_view ReservedCells() const override { return "1,4,7:8"; }
  void Process(Cell* clickedCell) override;
};

// Level 15: bubbles. The tutorial ends when the player has popped a bubble.
class Tutorial15 : public ScriptedTutorial {
 public:
  std::string_view ReservedCells() const override { return "1-5:1-5"; }
  void Next(Cell* clickedCell, bool forced) override;
  void Process(Cell* clickedCell) override;
};

}  // namespace game
