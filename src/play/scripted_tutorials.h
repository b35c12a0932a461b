// Tutorials that guide the player through the first levels tap by tap.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/math.h"
#include "play/tutorial_base.h"

namespace game {

// Base class of tutorials that guide the player tap by tap.
class ScriptedTutorial : public TutorialBase {
 protected:
  // Position of an explanation. Without `Y`, it is placed right above or below the cells to be tapped.
  struct TextPosition {
    float X = 3;
    std::optional<float> Y = {};
  };
  // Highlights the cells to be tapped. Once the board has settled, also shows a finger and an explanation.
  void ShowTapHint(const std::string& term, std::string_view cells, engine::Vec2 finger,
                   TextPosition textPosition);
  // Waits until the special item that the last tap created has come to rest, then shows the finger on it.
  void PointAtSpecialItem(const std::string& term, Cell& tappedCell, TextPosition textPosition);
  // Waits until the board has settled, then highlights the goals in the top panel and points at them.
  void ExplainGoals();
  void HideAll();

 private:
  void ShowExplanation(const std::string& term, TextPosition position, engine::Vec2 finger);
};

// Level 1: tapping a group. Level 2: five cubes make a rocket. Both tutorials end by explaining the goals.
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

// Level 3: seven cubes make a bomb. Level 4: nine cubes make a disco ball. In both levels, the player then
// fires the new special item.
class SpecialItemTutorial : public ScriptedTutorial {
 public:
  struct Content {
    int Level;
    std::string_view Cells;
    TextPosition FirstTextPosition, SecondTextPosition;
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
