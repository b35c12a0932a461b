// The part of Level that supplies new pieces, and stops the supply once there are enough for the goals.
#include "board/item_group.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "items/item.h"

namespace game {

Item* Level::GetItemByGroupId(GroupId id) {
  ItemGroup* group = id == GroupId::None ? nullptr : CurrentItemGroups->Find(id);
  const auto description = group ? group->GetItemDescription(*this) : std::nullopt;
  return description ? CurrentLevelBuilder->CreateItem(*description) : nullptr;
}

// Returns the first group that is due to supply a piece.
GroupId Level::GetIntervalCompletedGroups(const std::vector<GroupId>& ids) {
  if (!HasIntervalGroups) return GroupId::None;
  for (const GroupId id : ids) {
    ItemGroup* group = CurrentItemGroups->Find(id);
    if (group && group->IsIntervalCompleted(TotalExplodedItemCount)) return id;
  }
  return GroupId::None;
}

void Level::StopGenerationForItemType(ItemType type) {
  for (ItemGroup& group : *CurrentItemGroups) group.StopItemGeneration(type);
}

void Level::StopRefillIfNeeded(ItemType type) {
  if (_phase == LevelPhase::GivenUp) return;
  for (const Goal& goal : Goals)
    if (goal.Type == type) StopRefillIfNeeded(type, goal);
}

// Stops supplying pieces of this type if the goal needs no more of them. Cubes are always supplied.
void Level::StopRefillIfNeeded(ItemType type, const Goal& goal) {
  if (!IsCube(type) && CountPiecesToCreate(goal) <= 0) StopGenerationForItemType(type);
}

int Level::CanGenerateCount(ItemType type) const {
  int count = -1;
  for (const Goal& goal : Goals)
    if (goal.Type == type) count = CountPiecesToCreate(goal);
  return count;
}

// Returns how many pieces the goal needs beyond those on the board and in flight.
int Level::CountPiecesToCreate(const Goal& goal) const {
  const size_t kind = size_t(Index(goal.Type));
  return goal.Count - ItemCounts[kind] - ToGoalToItemCounts[kind];
}

}  // namespace game
