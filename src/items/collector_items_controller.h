// Decides which collector a cube flies to, and which collector fires next.
#pragma once

#include <array>
#include <deque>
#include <vector>

#include "board/per_level.h"
#include "engine/object.h"
#include "levels/match_type.h"

namespace game {

class CollectorItem;

// All collectors of one type: blasters or walls.
class CollectorItems {
 public:
  void Register(CollectorItem& item);
  void UnRegister(CollectorItem& item);
  bool CanBeCollected(MatchType color) const;
  // Returns the collector that the next cube of this colour flies to: the first one that still needs cubes,
  // or else the last one. Returns null if no collector has this colour.
  CollectorItem* GetActiveItem(MatchType color);

  // Adds a full collector to the queue. Full collectors fire one after another, in the order in which they
  // became full.
  void AddToQueue(int collectorId);
  void RemoveNextLaunchItem();
  int NextExplodeId() const { return _launchQueue.empty() ? -1 : _launchQueue.front(); }
  int WaitingToLaunchCount() const { return int(_launchQueue.size()); }

 private:
  using List = std::vector<engine::Ref<CollectorItem>>;
  List* ListOf(MatchType color);
  std::array<List, MatchTypeCount> _items;  // by colour, sorted by CollectorItem::Order
  std::deque<int> _launchQueue;
};

class CollectorItemsController : public PerLevel<CollectorItemsController> {
 public:
  // Whether a blaster or wall collects cubes of this colour.
  bool CanBeCollected(MatchType color) const;
  // Whether a blaster is firing or about to fire, or a wall is about to explode.
  static bool HasPendingLaunches();
  CollectorItems& GetBlasters() { return _blasters; }
  CollectorItems& GetWalls() { return _walls; }
  // Returns the id for the next collector.
  int CollectorIdCounter() { return _collectorIdCounter++; }

 private:
  CollectorItems _blasters, _walls;
  int _collectorIdCounter = 0;
};

}  // namespace game
