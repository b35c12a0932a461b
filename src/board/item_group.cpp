#include "board/item_group.h"

#include <algorithm>

#include "board/level.h"
#include "engine/format.h"
#include "engine/random.h"
#include "items/item_resources_manager.h"
#include "levels/item_catalogue.h"
#include "levels/level_meta_data.h"
#include "shell/log_manager.h"
#include "shell/statistics.h"

namespace game {
namespace {

ItemType BarrelItemFor(std::string_view letter) {
  if (letter == "b") return ItemType::Bomb;
  return letter == "d" ? ItemType::DiscoBall : ItemType::Rocket;
}

template <class T>
T PickOne(const std::vector<T>& list, T none) {
  return list.empty() ? none : list[size_t(engine::Random::Gameplay().Range(0, int(list.size())))];
}

}  // namespace

ItemGroup::ItemGroup(const GroupMetaData& data, game::GroupId groupId)
    : GroupId(groupId),
      Ratio(data.Ratio),
      UseForDrop(data.UseForDrop == 1),
      DropPosList(data.DropPosList.begin(), data.DropPosList.end()),
      DropInterval(data.DropInterval),
      GeneratePerTurn(data.GeneratePerTurn) {
  ReadBarrelWeights(data.BarrelWeights.empty() ? "r:1,b:1,d:1" : data.BarrelWeights);
  for (const TiledObjectMetaData& member : data.Items) AddMember(member);
  UpdateMemberWeights();
  for (const MapFieldEntry& entry : data.Conditions)
    if (auto condition = GroupCondition::Create(entry)) _conditions.push_back(*condition);
}

void ItemGroup::AddMember(const TiledObjectMetaData& data) {
  const auto id = TiledEditorId(data.Id);
  const ItemType type = AsItemType(id);
  if (!GetItemInfo(type).IsPiece() && id != TiledEditorId::Empty)
    return LogManager::Error(LogTags::ItemGroup, "No piece has the id {0}.", data.Id);
  if (auto* resources = ItemResourcesManager::Instance()) resources->InitItem(type);
  _itemIds.push_back(id);
  _members.push_back({{.ItemType = type, .TiledEditorId = id, .Properties = ItemProperties(data.Properties)},
                      std::max(data.Ratio, 1)});
  if (type == ItemType::Duck) _duckEditorIds.push_back(id);
  if (type == ItemType::ColoredBalloon) _coloredBalloonEditorIds.push_back(id);
}

void ItemGroup::UpdateMemberWeights() {
  _memberWeights.clear();
  for (const Member& member : _members) _memberWeights.push_back(member.Weight);
  Statistics::ConvertToWeightedArray(_memberWeights);
}

// Reads "b:30,d:10": b is for bombs, d for disco balls, and any other letter for rockets.
void ItemGroup::ReadBarrelWeights(std::string_view text) {
  while (!text.empty()) {
    const std::string_view entry = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), entry.size() + 1));
    const size_t colon = entry.find(':');
    const auto weight = colon == entry.npos ? std::nullopt : engine::ToNumber<int>(entry.substr(colon + 1));
    if (!weight || *weight < 0) {
      LogManager::Error(LogTags::ItemGroup, "Cannot read the barrel weight: {0}", entry);
      continue;
    }
    _barrelItems.push_back(BarrelItemFor(entry.substr(0, colon)));
    _barrelWeights.push_back(*weight);
  }
  Statistics::ConvertToWeightedArray(_barrelWeights);
}

bool ItemGroup::CanFall(const Level& level) const {
  const int piecesInThisTurn = level.TurnNo() == _lastTurn ? _piecesInLastTurn : 0;
  const bool isLimitReached = GeneratePerTurn != 0 && piecesInThisTurn >= GeneratePerTurn;
  return HasAvailableItemTypes() && !isLimitReached &&
         std::all_of(_conditions.begin(), _conditions.end(),
                     [&](const GroupCondition& condition) { return condition.IsMet(level); });
}

// Chooses the next piece that the group supplies.
std::optional<ItemDescription> ItemGroup::GetItemDescription(const Level& level) {
  const ItemDescription* picked = CanFall(level) ? PickRandom() : nullptr;
  if (!picked || picked->ItemType == ItemType::None) return std::nullopt;
  if (_lastTurn != level.TurnNo()) _piecesInLastTurn = 0;
  _lastTurn = level.TurnNo();
  ++_piecesInLastTurn;
  ItemDescription description = *picked;
  description.TiledEditorId = PickVariant(*picked);
  description.GroupId = GroupId;
  return description;
}

// Returns the editor id of the chosen piece. For a duck or a coloured balloon, chooses any variant in the
// group, all with the same probability.
TiledEditorId ItemGroup::PickVariant(const ItemDescription& picked) const {
  if (picked.ItemType == ItemType::Duck) return PickOne(_duckEditorIds, TiledEditorId::None);
  if (picked.ItemType == ItemType::ColoredBalloon)
    return PickOne(_coloredBalloonEditorIds, TiledEditorId::None);
  return picked.TiledEditorId;
}

const ItemDescription* ItemGroup::PickRandom() const {
  const int index = Statistics::GetRandomWeightedIndex(_memberWeights);
  return index < 0 ? nullptr : &_members[size_t(index)].Description;
}

ItemType ItemGroup::GetRandomItemType() const {
  const ItemDescription* picked = PickRandom();
  return picked ? picked->ItemType : ItemType::None;
}

TiledEditorId ItemGroup::GetRandomTiledId() const {
  const ItemDescription* picked = PickRandom();
  return picked ? picked->TiledEditorId : TiledEditorId::None;
}

ItemType ItemGroup::GetRandomBarrelItemType() const {
  const int index = Statistics::GetRandomWeightedIndex(_barrelWeights);
  return index < 0 ? ItemType::None : _barrelItems[size_t(index)];
}

bool ItemGroup::IsIntervalCompleted(int explodedCount) {
  if (!IsIntervalGroup() || explodedCount - _explodedAtLastInterval <= DropInterval) return false;
  _explodedAtLastInterval = explodedCount;
  return true;
}

void ItemGroup::StopItemGeneration(ItemType type) {
  std::erase_if(_members, [&](const Member& member) { return member.Description.ItemType == type; });
  UpdateMemberWeights();
}

// Reads the groups of a level. If several have the same name, the last one replaces the others.
ItemGroups::ItemGroups(const LevelMetaData& data) {
  for (const GroupMetaData& group : data.GroupList) {
    const GroupId id = AsGroupId(group.Name.value_or(""));
    if (ItemGroup* known = Find(id))
      *known = ItemGroup(group, id);
    else
      _groups.emplace_back(group, id);
  }
}

ItemGroup* ItemGroups::Find(GroupId id) {
  const auto found = std::find_if(_groups.begin(), _groups.end(),
                                  [&](const ItemGroup& group) { return group.GroupId == id; });
  return found == _groups.end() ? nullptr : &*found;
}

}  // namespace game
