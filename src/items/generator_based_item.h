// What throws new pieces onto the board when it is hit.
#pragma once

#include <vector>

#include "board/match_group.h"
#include "board/per_level.h"
#include "items/item.h"

namespace game {

// Never breaks. It throws as long as the goal needs more of its kind than are there, then it falls asleep
// with all others of the kind. Hits in the frame of another one, or before a throw has begun, count once.
class GeneratorBasedItem : public Item {
 public:
  void OnItemCreated(Level& level) override;
  int& IncomingFireworksRocketCount() override;
  int GetLayerCount() const override;
  bool CanFall() const override { return false; }
  bool StaysForGood() const override { return true; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  int GetScore() const override { return 0; }
  bool CanBeInsideBubble() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return GetLayerCount() > 0; }
  bool TryExplode(bool forceSameFrame) override;

  // No more of its kind is needed.
  virtual void Sleep() = 0;

 protected:
  virtual ItemType GenerateItemType() const = 0;
  // Throws one to the cell, which is reserved; tells OnThrowAnimationComplete when it arrives.
  virtual void PlayThrowAnimation(Cell& target) = 0;
  // It arrives and takes the cell. When a special item or an obstacle has come there meanwhile, it goes on:
  // answers the cell that is reserved now, else none.
  Cell* OnThrowAnimationComplete(Cell& target);

 private:
  engine::Routine GenerateItems();
  bool _waiting = false;
};

// All generators of an attempt, and where they throw.
class ItemGeneratorController : public PerLevel<ItemGeneratorController> {
 public:
  std::vector<engine::Ref<GeneratorBasedItem>> Generators;
  void SleepGenerators();
  // A cell by chance whose cube may be replaced, or one that is empty; none when there is no such cell. Calls
  // within ten frames never give the same one.
  Cell* GetRandomCell();
  // Rockets of fireworks that fly to any of them.
  int IncomingRockets = 0;

 private:
  void FindCells();

  // From the last choice to the first: empty cells, those where something moves, resting cubes. Each by
  // chance.
  CellList _candidates;
  uint64_t _latestFrame = 0;
};

}  // namespace game
