// Which collector a cube flies to, and which one fires next.
#pragma once

#include <array>
#include <deque>
#include <vector>

#include "board/per_level.h"
#include "engine/object.h"
#include "levels/match_type.h"

namespace game {

class CollectorItem;

// The collectors of one kind.
class CollectorItems {
 public:
  void Register(CollectorItem& item);
  void UnRegister(CollectorItem& item);
  bool CanBeCollected(MatchType color) const;
  // The collector that a cube of that colour flies to, or none: the first one that still takes some, and the
  // last one in any case.
  CollectorItem* GetActiveItem(MatchType color);

  // Full collectors fire one after another, in the order in which they became full.
  void AddToQueue(int collectorId);
  void RemoveNextLaunchItem();
  int NextExplodeId() const { return _launchQueue.empty() ? -1 : _launchQueue.front(); }
  int WaitingToLaunchCount() const { return int(_launchQueue.size()); }

 private:
  using List = std::vector<engine::Ref<CollectorItem>>;
  List* ListOf(MatchType color);
  std::array<List, MatchTypeCount> _items;  // by colour, in ascending order
  std::deque<int> _launchQueue;
};

class CollectorItemsController : public PerLevel<CollectorItemsController> {
 public:
  // A blaster or wall takes in cubes of that colour.
  bool CanBeCollected(MatchType color) const;
  // Full blasters are about to fire, or full walls to go off.
  static bool AreCollectorsWaiting();
  CollectorItems& GetBlasters() { return _blasters; }
  CollectorItems& GetWalls() { return _walls; }
  // The id for the next collector that joins.
  int CollectorIdCounter() { return _collectorIdCounter++; }

 private:
  CollectorItems _blasters, _walls;
  int _collectorIdCounter = 0;
};

}  // namespace game
