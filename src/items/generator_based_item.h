// Base class of pieces that throw new pieces onto the board when hit.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "board/per_level.h"
#include "items/item.h"

namespace game {

// A piece that never breaks. Each hit makes it throw a new piece onto the board. When there are enough pieces
// for the goal, all generators of the level fall asleep. Several hits before a throw has started count as
// one.
class GeneratorBasedItem : public Item {
 public:
  void OnItemCreated(Level& level) override;
  int& IncomingFireworksRocketCount() override;
  int GetLayerCount() const override;
  bool CanFall() const override { return false; }
  bool IsPermanent() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  int GetScore() const override { return 0; }
  bool CanBeInsideBubble() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return GetLayerCount() > 0; }
  bool TryExplode(bool forceSameFrame) override;

  // Called when the goals need no more of the pieces that this generator throws.
  virtual void Sleep() = 0;

 protected:
  virtual ItemType GenerateItemType() const = 0;
  // Throws a piece to the cell, which is already reserved. Calls OnThrowAnimationComplete on arrival.
  virtual void PlayThrowAnimation(Cell& target) = 0;
  // Puts the thrown piece into the cell. If the cell is no longer suitable, reserves another one and returns
  // it, so that the piece flies on. Returns null if the flight is over.
  [[nodiscard]] Cell* OnThrowAnimationComplete(Cell& target);

 private:
  engine::Routine GenerateItems();
  // True from a hit until the throw has started, and for good when no more pieces are needed.
  bool _ignoresHits = false;
};

// All generators on the board, and the cells to which they can throw pieces.
class ItemGeneratorController : public PerLevel<ItemGeneratorController> {
 public:
  std::vector<engine::Ref<GeneratorBasedItem>> Generators;
  void SleepGenerators();
  // Returns a random cell that is empty or has a cube that may be replaced; null if there is none. Orange
  // cubes are never replaced.
  Cell* GetRandomCell();
  // Number of fireworks rockets that are flying to a generator. All generators share this count.
  int IncomingRockets = 0;

 private:
  void FindCandidates();

  // Possible targets, from worst to best: empty cells, cells with a cube that is moving or at the top of its
  // column, cells with any other cube. Each of the three parts is shuffled.
  CellList _candidates;
  uint64_t _latestFrame = 0;
};

}  // namespace game
