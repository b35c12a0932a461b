// Groups of pieces from which a level is filled.
#pragma once

#include <optional>
#include <string_view>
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
struct TiledObjectMetaData;

// A group of piece types from which the level chooses at random. Used to fill the board at the start and, if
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
  // Editor ids of the group's pieces, in the order in which the level lists them. Includes pieces that the
  // group no longer supplies.
  const std::vector<TiledEditorId>& ItemIds() const { return _itemIds; }

  // Whether the group can supply a piece now.
  bool CanFall(const Level& level) const;
  // Returns the next piece and counts it towards this turn's limit. The result is empty if the group can't
  // supply a piece now.
  std::optional<ItemDescription> GetItemDescription(const Level& level);
  // Returns whether more than DropInterval pieces have exploded since this function last returned true.
  // `explodedCount`: number of pieces that have exploded in the level so far.
  bool IsIntervalCompleted(int explodedCount);
  // Stops supplying pieces of this type.
  void StopItemGeneration(ItemType type);
  bool HasAvailableItemTypes() const { return !_members.empty(); }

  // Return a random type or editor id, chosen by weight; None if there is nothing to choose from.
  ItemType GetRandomItemType() const;
  TiledEditorId GetRandomTiledId() const;
  ItemType GetRandomBarrelItemType() const;

 private:
  // A piece that the group supplies.
  struct Member {
    ItemDescription Description;
    int Weight;
  };

  void AddMember(const TiledObjectMetaData& data);
  void UpdateMemberWeights();
  const ItemDescription* PickRandom() const;
  TiledEditorId PickVariant(const ItemDescription& picked) const;
  void ReadBarrelWeights(std::string_view text);

  std::vector<GroupCondition> _conditions;
  std::vector<TiledEditorId> _itemIds, _duckEditorIds, _coloredBalloonEditorIds;
  std::vector<Member> _members;
  std::vector<int> _memberWeights;  // running sums
  std::vector<ItemType> _barrelItems;
  std::vector<int> _barrelWeights;  // running sums
  // The last turn in which the group supplied a piece, and the number of pieces supplied in that turn.
  int _lastTurn = 0;
  int _piecesInLastTurn = 0;
  int _explodedAtLastInterval = 0;  // number of exploded pieces when IsIntervalCompleted last returned true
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
