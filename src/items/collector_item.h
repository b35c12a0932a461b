// A piece that takes in cubes of one colour: a blaster or a wall.
#pragma once

#include "engine/hold.h"
#include "items/item.h"

namespace game {

class CollectorItems;

// Once it has enough cubes it fires, all by itself: nothing else can break it. From the moment when the last
// one of them sets off, taps wait for that.
class CollectorItem : public Item {
 public:
  // How many cubes of which colour it wants. At least one.
  void Configure(const ItemDescription& description) override;

  // A cube sets off towards it, and arrives.
  virtual void StartCollectingItem();
  virtual void OnItemCollectCompleted() = 0;
  // Whether it takes one more, those on their way counted.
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

  // Given by the CollectorItemsController when it joins: 0, 1, 2 … in each level.
  int CollectorId = -1;
  game::MatchType MatchType = game::MatchType::None;
  // Among collectors of one kind and colour, the lowest order is filled first.
  int Order = 0;

  // Where the cubes fly to.
  engine::Link<engine::Node> CollectTarget;

 protected:
  // Those of its kind.
  virtual CollectorItems& Collectors() const = 0;
  // From now on cubes fly to it.
  void Join();
  // One that was on its way is in. True when it was the last one that was needed: then no more cubes come.
  bool CountArrived();
  // It may fire: the board is calm, and no other one is before it.
  bool IsItsTurn() const;
  // It has fired, and the next one may.
  void EndTurn();
  // Everything around the board trembles.
  void ShakePanels(float strength) const;

  int _capacity = 1;
  int _count = 0;         // cubes that have arrived
  int _waitingCount = 0;  // and those on their way
  engine::Hold _tapBlock;

 private:
  bool _readyToLaunch = false;
};

}  // namespace game
