// Lets pieces fall and fills the board from above; counts what has to end before the board is calm.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace engine {
class Node;
}

namespace game {

class Cell;
class Level;

// One for each gameplay scene. The static functions may be called at any time: without a manager there is
// nothing to hold back and nothing that runs.
class FallManager : public engine::Component, public engine::SingleInstance<FallManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // A new attempt: nothing falls until StartRunning, and all holds are forgotten.
  void SceneReloadedSetups(Level& level);
  // The first move, the first booster, or the first piece that leaves the board by itself.
  static void StartRunning();

  // Each of these lasts as long as the hold that it gives.
  //   a piece falls
  [[nodiscard]] static engine::Hold AddOneFall();
  //   nothing falls and nothing is filled in: special items explode, generators throw, boosters strike
  [[nodiscard]] static engine::Hold IncreaseWaitingFallBlocker();
  //   something moves on the board that has to end before the next tap
  [[nodiscard]] static engine::Hold IncreaseMechanicAnimation();
  //   something flies to a goal, or a piece moves by itself: taps go on, but the level doesn't end
  [[nodiscard]] static engine::Hold IncreaseStatAnimation();

  static bool AreFallsBlocked();
  static bool AreThereFallingItems();
  static bool AreThereMechanicAnimations();
  // Falls, or animations of either kind.
  static bool AreThereActiveAnimations();

  engine::HoldCounter Falls{"falls"};
  engine::HoldCounter WaitingFallBlockers{"waiting fall blockers"};
  engine::HoldCounter MechanicAnimations{"mechanic animations"};
  engine::HoldCounter StatAnimations{"stat animations"};

  // New pieces come into sight at its height.
  engine::Link<engine::Node> FallReference;

 private:
  void FallItemInCell(Cell& source, Cell& target);
  void Fill(Cell& cell);
  float FallPointY(const Cell& cell) const;

  engine::Ref<Level> _currentLevel;
  // Existing cells, column by column from the left, each from below, and those of them that fill. They live
  // as long as the level.
  std::vector<Cell*> _validCells, _fillingCells;
  bool _started = false;
};

}  // namespace game
