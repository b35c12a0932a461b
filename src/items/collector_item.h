// Base class of blasters and walls, which collect cubes of one colour.
#pragma once

#include "engine/hold.h"
#include "items/item.h"

namespace game {

class CollectorItems;

// A piece that collects cubes of its colour and fires when it has enough. Hits have no effect on it. Taps are
// blocked from the moment the last cube starts flying to the collector, at least until the collector fires.
class CollectorItem : public Item {
 public:
  void Describe(engine::Fields& fields) override;
  // Reads the colour and the number of cubes to collect, which is at least 1.
  void Configure(const ItemDescription& description) override;

  // StartCollectingItem is called when a cube starts flying to the collector, OnItemCollectCompleted when the
  // cube arrives.
  virtual void StartCollectingItem();
  virtual void OnItemCollectCompleted() = 0;
  // Whether the collector needs another cube, in addition to those in flight.
  virtual bool IsAvailable() const { return _count + _waitingCount < _capacity; }

  int GetScore() const override { return 0; }
  bool TryExplode(bool forceSameFrame) override { return false; }
  void ExplodeByBlasterItem() override {}
  bool CanFall() const override { return false; }
  bool CanBeExplodedBySpecialItem() const override { return false; }
  bool CanBeExplodedByBooster() const override { return false; }
  bool BoosterHammerCanBeUsed() const override { return false; }
  bool CanBeInsideBubble() const override { return false; }
  FireworksPriority GetFireworksPriority() override { return FireworksPriority::NA; }

  // Unique id of the collector in its level. Assigned by RegisterCollector; -1 before that.
  int CollectorId = -1;
  game::MatchType MatchType = game::MatchType::None;
  // Among collectors of the same type and colour, the one with the lowest order is filled first.
  int Order = 0;

  // Target of the flying cubes.
  engine::Link<engine::Node> CollectTarget;

 protected:
  // The registered collectors of the same type: blasters or walls.
  virtual CollectorItems& Collectors() const = 0;
  // Registers the collector, so that cubes fly to it.
  void RegisterCollector();
  // Counts a cube that has arrived. Returns true if the collector is now full and no other cube is flying to
  // it. In that case, also unregisters the collector, so that no more cubes fly to it.
  [[nodiscard]] bool AddCollectedCube();
  // Whether the collector may fire: the board is at rest, and the collector is first in the queue.
  bool CanLaunch() const;
  // Called after firing, so that the next collector in the queue can fire.
  void FinishLaunch();
  // Shakes the panels around the board.
  void ShakePanels(float strength) const;

  int _capacity = 1;
  int _count = 0;         // cubes that have arrived
  int _waitingCount = 0;  // cubes in flight
  engine::Hold _tapBlock;

 private:
  bool _readyToLaunch = false;
};

}  // namespace game
