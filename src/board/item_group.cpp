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

std::vector<int> RunningSums(std::vector<int> weights) {
  Statistics::ConvertToWeightedArray(weights);
  return weights;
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
  ReadBarrelWeights(data);
  for (const TiledObjectMetaData& member : data.Items) {
    const auto id = TiledEditorId(member.Id);
    const ItemType type = AsItemType(id);
    if (!GetItemInfo(type).IsPiece() && id != TiledEditorId::Empty) {
      LogManager::Error(LogTags::ItemGroup, "No piece has the id {0}.", member.Id);
      continue;
    }
    if (auto* resources = ItemResourcesManager::Instance()) resources->InitItem(type);
    _itemIds.push_back(id);
    _itemDescriptions.push_back(
        {.ItemType = type, .TiledEditorId = id, .Properties = ItemProperties(member.Properties)});
    _ratios.push_back(std::max(member.Ratio, 1));
    if (type == ItemType::Duck) _duckEditorIds.push_back(id);
    if (type == ItemType::ColoredBalloon) _coloredBalloonEditorIds.push_back(id);
  }
  _weights = RunningSums(_ratios);
  for (const MapFieldEntry& entry : data.Conditions)
    if (auto condition = GroupCondition::Create(entry)) _conditions.push_back(*condition);
}

// Reads "b:30,d:10": b is for bombs, d for disco balls, and any other letter for rockets.
void ItemGroup::ReadBarrelWeights(const GroupMetaData& data) {
  std::string_view rest = data.BarrelWeights;
  if (rest.empty()) {
    _barrelItems = {ItemType::Rocket, ItemType::Bomb, ItemType::DiscoBall};
    _barrelWeights = {1, 2, 3};
    return;
  }
  std::vector<int> weights;
  while (!rest.empty()) {
    const std::string_view entry = rest.substr(0, rest.find(','));
    rest.remove_prefix(std::min(rest.size(), entry.size() + 1));
    const size_t colon = entry.find(':');
    const auto weight = colon == entry.npos ? std::nullopt : engine::ToNumber<int>(entry.substr(colon + 1));
    if (!weight || *weight < 0) {
      LogManager::Error(LogTags::ItemGroup, "Cannot read the barrel weight: {0}", entry);
      continue;
    }
    const std::string_view key = entry.substr(0, colon);
    _barrelItems.push_back(key == "b" ? ItemType::Bomb : key == "d" ? ItemType::DiscoBall : ItemType::Rocket);
    weights.push_back(*weight);
  }
  _barrelWeights = RunningSums(std::move(weights));
}

bool ItemGroup::CanFall(const Level& level) {
  if (!HasAvailableItemTypes()) return false;
  if (level.TurnNo() != _currentTurn) {
    _currentTurn = level.TurnNo();
    _generatedItemCountThisTurn = 0;
  }
  return std::all_of(_conditions.begin(), _conditions.end(),
                     [&](const GroupCondition& condition) { return condition.IsMet(level); }) &&
         (GeneratePerTurn == 0 || _generatedItemCountThisTurn < GeneratePerTurn);
}

std::optional<ItemDescription> ItemGroup::GetItemDescription(const Level& level) {
  const ItemDescription* picked = CanFall(level) ? PickRandom() : nullptr;
  if (!picked || picked->ItemType == ItemType::None) return std::nullopt;
  ++_generatedItemCountThisTurn;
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
  const int index = Statistics::GetRandomWeightedIndex(_weights);
  return index < 0 ? nullptr : &_itemDescriptions[size_t(index)];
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
  if (!IsIntervalGroup() || explodedCount - _lastSuccessInterval <= DropInterval) return false;
  _lastSuccessInterval = explodedCount;
  return true;
}

void ItemGroup::StopItemGeneration(ItemType type) {
  for (size_t i = _itemDescriptions.size(); i-- > 0;) {
    if (_itemDescriptions[i].ItemType != type) continue;
    _itemDescriptions.erase(_itemDescriptions.begin() + std::ptrdiff_t(i));
    _ratios.erase(_ratios.begin() + std::ptrdiff_t(i));
  }
  _weights = RunningSums(_ratios);
}

// Reads the groups of a level. If several have the same name, the last one replaces the others.
ItemGroups::ItemGroups(const LevelMetaData& data) {
  for (const GroupMetaData& group : data.GroupList) {
    const GroupId id = AsGroupId(std::string_view(group.Name ? *group.Name : std::string()));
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
