// Shows a tutorial over the board and lets through only the taps that it allows.
#pragma once

#include <memory>

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class Cell;
class LevelBuilder;
class TutorialBase;

// Made by the level builder for a level that has a tutorial; goes when the tutorial ends.
class TutorialManager : public engine::Component, public engine::SingleInstance<TutorialManager> {
 public:
  TutorialManager();
  ~TutorialManager() override;

  // A tutorial runs: hints rest, and only the buttons of dialogs can be clicked.
  static bool TutorialActive() { return Instance() != nullptr; }
  // The tutorial of a level, or none.
  static std::unique_ptr<TutorialBase> GetTutorialForLevel(int level);
  // What the last win unlocked is explained next: in the dialog before the level, or on the map.
  static inline engine::PerRun<bool> ShouldDisplayPrelevelTutorial{false},
      ShouldDisplayBoosterTutorial{false};
  // A switch of the developers: tutorials also run in levels that were won before.
  static inline engine::PerRun<bool> ForceShowTutorials{false};
  // Whether a selected booster explains itself; off while a tutorial does that.
  static inline engine::PerRun<bool> ShowBoosterPanel{true};

  void Init(LevelBuilder& levelBuilder, std::unique_ptr<TutorialBase> tutorial);
  // Whether the tutorial allows a tap on the cell.
  bool CanClick(const Cell* touchedCell) const;
  // The tap was made: the next step.
  void Next(Cell* clickedCell, bool forced = false);
  void RemoveSelf();

 private:
  engine::Ref<LevelBuilder> _levelBuilder;
  std::unique_ptr<TutorialBase> _currentTutorial;
};

}  // namespace game
