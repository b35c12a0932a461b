// Groups of pieces from which a level is filled.
#pragma once

#include <optional>
#include <vector>

#include "board/group_condition.h"
#include "board/item_description.h"

namespace game {

enum class GroupId;
enum class ItemType;
enum class TiledEditorId;
class Level;
struct GroupMetaData;
struct LevelMetaData;

// Kinds of pieces from which the level chooses at random. Used to fill the board at the start and, if
// UseForDrop is set, also to refill the columns during play.
class ItemGroup {
 public:
  ItemGroup(const GroupMetaData& data, GroupId groupId);

  game::GroupId GroupId;
  int Ratio = 0;                 // weight among the groups of a column
  bool UseForDrop = false;       // whether the group fills columns during play
  std::vector<int> DropPosList;  // the columns to fill; empty for all
  int DropInterval = 0;          // if above 0: a piece enters after more than this many explosions
  int GeneratePerTurn = 0;       // maximum number of pieces per turn; 0 for no limit
  bool IsIntervalGroup() const { return DropInterval > 0; }
  // Kinds in the order in which the level lists them, including those that are no longer supplied.
  const std::vector<TiledEditorId>& ItemIds() const { return _itemIds; }

  // Whether the group may supply a piece now.
  bool CanFall(const Level& level);
  // Returns the next piece, which counts towards the limit of this turn. Returns none if the group may not
  // supply a piece now.
  std::optional<ItemDescription> GetItemDescription(const Level& level);
  // Returns whether the interval has passed and, if so, restarts it.
  bool IsIntervalCompleted(int explodedCount);
  // Stops supplying pieces of the given kind.
  void StopItemGeneration(ItemType type);
  bool HasAvailableItemTypes() const { return !_itemDescriptions.empty(); }

  // Return a random kind, chosen by weight; None if there is nothing to choose from.
  ItemType GetRandomItemType() const;
  TiledEditorId GetRandomTiledId() const;
  ItemType GetRandomBarrelItemType() const;

 private:
  const ItemDescription* PickRandom() const;
  TiledEditorId PickVariant(const ItemDescription& picked) const;
  void ReadBarrelWeights(const GroupMetaData& data);

  std::vector<GroupCondition> _conditions;
  std::vector<TiledEditorId> _itemIds, _duckEditorIds, _coloredBalloonEditorIds;
  // Kinds that are still supplied, their weights, and the running sums of the weights.
  std::vector<ItemDescription> _itemDescriptions;
  std::vector<int> _ratios, _weights;
  std::vector<ItemType> _barrelItems;
  std::vector<int> _barrelWeights;  // running sums
  int _currentTurn = 0;
  int _generatedItemCountThisTurn = 0;
  int _lastSuccessInterval = 0;
};

// The groups of a level, in the order in which the level stores them.
class ItemGroups {
 public:
  ItemGroups() = default;
  explicit ItemGroups(const LevelMetaData& data);

  ItemGroup* Find(GroupId id);
  const ItemGroup* Find(GroupId id) const { return const_cast<ItemGroups*>(this)->Find(id); }
  bool empty() const { return _groups.empty(); }
  auto begin() { return _groups.begin(); }
  auto end() { return _groups.end(); }
  auto begin() const { return _groups.begin(); }
  auto end() const { return _groups.end(); }

 private:
  std::vector<ItemGroup> _groups;
};

}  // namespace game
