// The first levels, tap by tap.
#pragma once

#include <span>
#include <string>

#include "engine/math.h"
#include "play/tutorial_base.h"

namespace game {

// What the scripts share.
class ScriptedTutorial : public TutorialBase {
 protected:
  // Lights cells and lets a finger tap one of them, with a text above them or at its own place: once the
  // player has seen what the tap before has done.
  void ShowTapHint(const std::string& term, std::string_view cells, engine::Vec2 finger,
                   engine::Vec2 place = {3, 0});
  // The special item that the last tap has made comes to rest, and the finger shows that it can be tapped.
  void ShowSpecialItem(const std::string& term, Cell& made, engine::Vec2 place);
  // What the level is about.
  void ShowGoals();
  void HideAll();
};

// Level 1: a tap on a group. Level 2: five cubes make a rocket.
class TapTutorial : public ScriptedTutorial {
 public:
  struct Step {
    const char* Term;
    std::string_view Cells;  // none: the special item of the last tap is fired
    engine::Vec2 Finger = {0, 0};
  };
  explicit TapTutorial(std::span<const Step> steps) : _steps(steps) {}
  std::string_view KeptCells() const override { return "0-8:0-8"; }
  void Process(Cell* clickedCell) override;

 private:
  std::span<const Step> _steps;
};

// Levels 3 and 4: seven and nine cubes make a bomb and a disco ball, which is fired at once.
class SpecialItemTutorial : public ScriptedTutorial {
 public:
  struct Content {
    int Level;
    std::string_view Cells;
    engine::Vec2 First, Second;  // places of the texts
  };
  explicit SpecialItemTutorial(const Content& content) : _content(content) {}
  std::string_view KeptCells() const override { return _content.Cells; }
  void Process(Cell* clickedCell) override;

 private:
  const Content& _content;
};

// A rocket beside a disco ball.
class Tutorial5 : public ScriptedTutorial {
 public:
  std::string_view KeptCells() const override { return "3-4:4"; }
  void Process(Cell* clickedCell) override;
};

// Ducks, and where they want to go.
class Tutorial9 : public ScriptedTutorial {
 public:
  std::string_view KeptCells() const override { return "1,4,7:8"; }
  void Process(Cell* clickedCell) override;
};

// Bubbles. It goes on until the player has popped one.
class Tutorial15 : public ScriptedTutorial {
 public:
  std::string_view KeptCells() const override { return "1-5:1-5"; }
  void Next(Cell* clickedCell, bool forced) override;
  void Process(Cell* clickedCell) override;
};

}  // namespace game
