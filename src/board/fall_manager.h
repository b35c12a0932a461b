// Moves falling pieces and refills the board from above. Also keeps track of all movements that have to
// finish before the board counts as settled.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace engine {
class Node;
}

namespace game {

class Cell;
class Level;

// Moves falling pieces and refills the board from above. One instance per gameplay scene. Without an
// instance, the static functions can still be called: nothing is blocked and nothing moves.
class FallManager : public engine::Component, public engine::SingleInstance<FallManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;

  // Called when a new attempt starts. Resets the hold counters of this class. Nothing falls until
  // StartRunning is called.
  void SceneReloadedSetups(Level& level);
  // Called when the player makes a move or uses a booster, and when a piece is removed. In a new attempt,
  // nothing falls before the first call.
  static void StartRunning();

  // Registers a falling piece. Like the registrations below, this one lasts as long as the returned hold
  // exists.
  [[nodiscard]] static engine::Hold AddOneFall();
  // Keeps pieces from falling and new ones from entering as long as the returned hold exists. Used while
  // special items explode, cubes merge or boosters strike, for example.
  [[nodiscard]] static engine::Hold IncreaseWaitingFallBlocker();
  // Registers an animation on the board that has to finish before the next tap.
  [[nodiscard]] static engine::Hold IncreaseMechanicAnimation();
  // Registers a piece that flies to a goal or moves by itself. As long as the returned hold exists, the end
  // of the level is delayed, but taps are allowed.
  [[nodiscard]] static engine::Hold IncreaseStatAnimation();

  static bool AreFallsBlocked();
  static bool AreThereFallingItems();
  static bool AreThereMechanicAnimations();
  // Whether any registered fall or animation is still running.
  static bool AreThereActiveAnimations();

  engine::HoldCounter Falls{"falls"};
  engine::HoldCounter WaitingFallBlockers{"waiting fall blockers"};
  engine::HoldCounter MechanicAnimations{"mechanic animations"};
  engine::HoldCounter StatAnimations{"stat animations"};

  // Marks the height at which new pieces appear.
  engine::Link<engine::Node> FallReference;

 private:
  void FallItemInCell(Cell& source, Cell& target);
  void Fill(Cell& cell);
  float SpawnY(const Cell& cell) const;

  engine::Ref<Level> _currentLevel;
  bool _started = false;
};

}  // namespace game
