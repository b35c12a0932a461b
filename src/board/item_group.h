// Where the pieces of a level come from.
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

// A bag of kinds with weights. Fills the first board, and, if the level says so, the columns during play.
class ItemGroup {
 public:
  ItemGroup(const GroupMetaData& data, GroupId groupId);

  game::GroupId GroupId;
  int Ratio = 0;                 // its weight among the groups of a column
  bool UseForDrop = false;       // it fills columns during play
  std::vector<int> DropPosList;  // which ones; empty for all
  int DropInterval = 0;          // above 0: gives one piece each time more than so many have exploded
  int GeneratePerTurn = 0;       // at most so many in a turn; 0 for no limit
  bool IsIntervalGroup() const { return DropInterval > 0; }
  // What the level lists, in its order, stopped kinds included.
  const std::vector<TiledEditorId>& ItemIds() const { return _itemIds; }

  // Whether it may give a piece now, and the piece, counted for this turn.
  bool CanFall(const Level& level);
  std::optional<ItemDescription> GetItemDescription(const Level& level);
  // Whether its interval has come; then the count starts again.
  bool IsIntervalCompleted(int explodedCount);
  // Gives no piece of that kind any more.
  void StopItemGeneration(ItemType type);
  bool HasAvailableItemTypes() const { return !_itemDescriptions.empty(); }

  // Draws by weight; None when there is nothing to draw from.
  ItemType GetRandomItemType() const;
  TiledEditorId GetRandomTiledId() const;
  ItemType GetRandomBarrelItemType() const;

 private:
  const ItemDescription* Draw() const;
  TiledEditorId DrawVariant(const ItemDescription& drawn) const;
  void ReadBarrelWeights(const GroupMetaData& data);

  std::vector<GroupCondition> _conditions;
  std::vector<TiledEditorId> _itemIds, _duckEditorIds, _coloredBalloonEditorIds;
  // The kinds that it still gives, each with its weight, and the running sums of the weights.
  std::vector<ItemDescription> _itemDescriptions;
  std::vector<int> _ratios, _weights;
  std::vector<ItemType> _barrelItems;
  std::vector<int> _barrelWeights;  // running sums
  int _currentTurn = 0;
  int _generatedItemCountThisTurn = 0;
  int _lastSuccessInterval = 0;
};

// The groups of a level, in the order in which it lists them.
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
