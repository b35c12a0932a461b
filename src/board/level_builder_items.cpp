// Creates every piece that enters the board.
#include <algorithm>

#include "board/cell.h"
#include "board/item_group.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/random.h"
#include "engine/template.h"
#include "items/combo_item.h"
#include "items/disco_ball_item.h"
#include "items/horizontal_rocket_item.h"
#include "items/item_abilities.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "levels/item_catalogue.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"

namespace game {
using engine::Vec3;

namespace {

// Returns the template of the piece, or null if there is none. Horizontal and vertical rockets have different
// templates.
const engine::Template* TemplateOf(const ItemDescription& description, const ItemResources& resources) {
  if (description.ItemType != ItemType::Rocket ||
      description.TiledEditorId == TiledEditorId::RocketHorizantal)
    return resources.Prefab;
  const bool isVertical = description.TiledEditorId == TiledEditorId::RocketVertical;
  return isVertical && !resources.Animators.empty() ? resources.Animators[0] : nullptr;
}

TiledEditorId DiscoBallOf(MatchType color) {
  return IsColor(color) ? TiledEditorId(Index(TiledEditorId::DiscoBallColor1) + Index(color))
                        : TiledEditorId::None;
}

template <class T>
T* PlaceAt(Vec3 position, T* item) {
  if (item) item->Host().SetWorldPosition(position);
  return item;
}

// Whether all cells that the piece would cover exist and are free: `cell`, and the cells to its right and
// above.
bool HasRoomFor(const ItemDescription& description, const Cell& cell) {
  const CellOffset size = SizeOf(description.ItemType, description.Properties.Direction);
  for (int x = cell.X; x < cell.X + size.X; ++x)
    for (int y = cell.Y; y < cell.Y + size.Y; ++y) {
      const Cell* covered = cell.CurrentGrid->At(x, y);
      if (!covered || !covered->Exists || covered->HasItem()) return false;
    }
  return true;
}

// Whether the direction is one of the four sides, not a corner.
bool IsStraight(Direction direction) {
  const CellOffset step = ToOffset(direction);
  return (step.X == 0) != (step.Y == 0);
}

constexpr int RocketTutorialLevel = 2;
constexpr int GiantDuckLevel = 11;

// Returns the direction that a rocket in this cell needs for the tutorial of level 2, or None if it doesn't
// matter.
TiledEditorId RocketForTutorial(const Cell& cell) {
  const int x = cell.X, y = cell.Y;
  if (x <= 1 && y >= 4) return TiledEditorId::RocketVertical;
  if (x >= 2 && x <= 4 && y >= 3 && y <= 6) return TiledEditorId::RocketVertical;
  return x >= 5 && y <= 2 ? TiledEditorId::RocketHorizantal : TiledEditorId::None;
}

// Returns the direction that a rocket in this cell needs, or None if it doesn't matter.
TiledEditorId RequiredRocket(const Level& level, const Cell& cell) {
  if (level.Attempt.LevelNo == RocketTutorialLevel) return RocketForTutorial(cell);
  if (level.Attempt.LevelNo != GiantDuckLevel) return TiledEditorId::None;
  // Vertical rockets clear the way for the giant duck.
  const Goal* ducks = level.GetGoalFromItemType(ItemType::GiantDuck);
  return ducks && ducks->Count > 0 ? TiledEditorId::RocketVertical : TiledEditorId::None;
}

}  // namespace

// --- Creating pieces ---

// Creates a piece without the cage and the wall that the description may ask for.
Item* LevelBuilder::CreateItemInternal(const ItemDescription& description) {
  const ItemInfo& info = GetItemInfo(description.ItemType);
  if (!info.IsPiece()) {
    LogManager::Error(LogTags::LevelBuilder, "Unexpected type: {0}:", Name(description.ItemType));
    return nullptr;
  }
  const ItemResources* resources = ItemResourcesManager::Instance()->GetResources(info.Type);
  const engine::Template* pieceTemplate = resources ? TemplateOf(description, *resources) : nullptr;
  if (!pieceTemplate) return nullptr;

  Level& level = *_currentLevel;
  engine::Node& node = ObjectPool::Current().Spawn(*pieceTemplate, {0, 0, 0}, &*_itemContainer);
  Item* item = node.Get<Item>();
  if (!item) {
    LogManager::Error(LogTags::LevelBuilder, "The template of {0} contains no piece.", Name(info.Type));
    node.Destroy();
    return nullptr;
  }
  item->Configure(description);
  item->AfterPoolInit();
  item->OnItemCreated(level);
  if (IsCube(info.Type)) level.MatchTypes.insert(AsMatchType(info.Type));
  return item;
}

Item* LevelBuilder::CreateItem(const ItemDescription& description) {
  Item* item = CreateItemInternal(description);
  if (!item) return nullptr;
  if (description.Properties.HasFrame) item = WrapItem({.ItemType = ItemType::Cage}, *item);
  if (!description.Properties.WallGroup.empty())
    item = WrapItem({.ItemType = ItemType::Wall, .Properties = description.Properties}, *item);
  return item;
}

// Puts a cage or a wall around a piece, and returns the cage or wall. Returns the piece itself if the cage or
// wall can't be created.
Item* LevelBuilder::WrapItem(const ItemDescription& description, Item& inner) {
  Item* outer = CreateItemInternal(description);
  auto* holder = dynamic_cast<IHoldsItem*>(outer);
  if (!holder) return &inner;
  holder->SetInnerItem(inner);
  inner.Host().SetParent(&*outer->RelativeContainer, engine::Keep::Local);
  inner.Host().SetPosition(Vec3(0, 0, 0));
  return outer;
}

bool LevelBuilder::CreateItemAtCell(ItemType type, Cell& cell) {
  Item* item = CreateItemInternal({.ItemType = type});
  if (item) PutIntoCell(*item, cell);
  return item;
}

void LevelBuilder::PutIntoCell(Item& item, Cell& cell) {
  cell.SetCurrentItem(&item);
  item.Host().SetWorldPosition(cell.Host().WorldPosition());
}

// --- Pieces of the stored level ---

// Returns the description of a stored piece. If the level stores a group instead of a piece, chooses one of
// the group's pieces at random.
ItemDescription LevelBuilder::DescriptionOf(const TiledObjectMetaData& object, const ItemGroups& groups) {
  ItemDescription description{.TiledEditorId = TiledEditorId(object.Id),
                              .Properties = ItemProperties(object.Properties)};
  if (const ItemGroup* group = groups.Find(AsGroupId(description.TiledEditorId))) {
    description.TiledEditorId = group->GetRandomTiledId();
    description.GroupId = group->GroupId;
  }
  description.ItemType = AsItemType(description.TiledEditorId);
  return description;
}

// Creates the piece that the level stores for this cell.
void LevelBuilder::UpdateItemFromMetaData(Cell& cell, const TiledObjectMetaData& data,
                                          const ItemGroups& groups) {
  if (!cell.Exists || cell.HasItem()) return;
  ItemDescription description = DescriptionOf(data, groups);
  // A wall can also be on a cell without a piece.
  const bool isBareWall =
      description.TiledEditorId == TiledEditorId::Empty && !description.Properties.WallGroup.empty();
  if (isBareWall) description.ItemType = ItemType::Wall;
  if (description.ItemType == ItemType::None) return;
  if (description.ItemType == ItemType::Blaster && !IsStraight(description.Properties.Direction))
    return LogManager::Error(LogTags::LevelBuilder, "The blaster at {0} has no valid direction.",
                             cell.ToString());
  if (!HasRoomFor(description, cell))
    return LogManager::Error(LogTags::LevelBuilder, "There is no room for {0} at {1}.",
                             Name(description.ItemType), cell.ToString());
  // CreateItem would put the bare wall into a second wall.
  if (Item* item = isBareWall ? CreateItemInternal(description) : CreateItem(description))
    PutIntoCell(*item, cell);
}

// --- Special items ---

HorizontalRocketItem* LevelBuilder::CreateRocket(TiledEditorId direction, Vec3 position) {
  Item* rocket = CreateItem({.ItemType = ItemType::Rocket, .TiledEditorId = direction});
  return PlaceAt(position, dynamic_cast<HorizontalRocketItem*>(rocket));
}

HorizontalRocketItem* LevelBuilder::CreateHorizantalRocket(Vec3 position) {
  return CreateRocket(TiledEditorId::RocketHorizantal, position);
}

HorizontalRocketItem* LevelBuilder::CreateVerticallRocket(Vec3 position) {
  return CreateRocket(TiledEditorId::RocketVertical, position);
}

HorizontalRocketItem* LevelBuilder::CreateRandomRocket(Vec3 position) {
  const bool isVertical = engine::Random::Gameplay().Range(0, 10) > 4;
  return isVertical ? CreateVerticallRocket(position) : CreateHorizantalRocket(position);
}

SpecialItem* LevelBuilder::CreateSpecialItem(ItemType type, MatchType color, Vec3 position,
                                             const Cell& cell) {
  if (type == ItemType::Rocket) {
    const TiledEditorId direction = RequiredRocket(*_currentLevel, cell);
    if (direction != TiledEditorId::None) return CreateRocket(direction, position);
  }
  return CreateSpecialItemWithoutCell(type, color, position);
}

SpecialItem* LevelBuilder::CreateSpecialItemWithoutCell(ItemType type, MatchType color, Vec3 position) {
  const auto create = [&](const ItemDescription& description) {
    return PlaceAt(position, dynamic_cast<SpecialItem*>(CreateItem(description)));
  };
  switch (type) {
    case ItemType::Rocket:
      return CreateRandomRocket(position);
    case ItemType::Bomb:
      return create({.ItemType = type});
    case ItemType::DiscoBall:
      if (!IsColor(color)) color = _currentLevel->GetRandomCubeColor();
      return create({.ItemType = type, .TiledEditorId = DiscoBallOf(color)});
    default:
      LogManager::Error(LogTags::LevelBuilder, "Can not build special item. Unknown type:{0}", Name(type));
      return nullptr;
  }
}

SpecialItem* LevelBuilder::CreateComboItem(const MatchGroup& group, Vec3 position) {
  const DiscoBallItem* ball = group.GetFirstDiscoBall();
  const MatchType color = ball ? ball->EffectiveItemType : MatchType::None;
  Item* combo = CreateItem({.ItemType = group.ComboType, .TiledEditorId = DiscoBallOf(color)});
  if (auto* parts = dynamic_cast<IComboItem*>(combo)) parts->SetComboGroup(group);
  return PlaceAt(position, dynamic_cast<SpecialItem*>(combo));
}

// --- Making sure that a match is possible ---

bool LevelBuilder::AreThereAvailableMatches(const Level& level) const {
  std::vector<MatchGroup> groups;
  level.CurrentGrid->PopulateAllMatchesIntoList(groups);
  return std::any_of(groups.begin(), groups.end(), [](const MatchGroup& group) {
    return group.CanMatchExplode && group.ClickedCell->HasItem() &&
           !group.ClickedCell->CurrentItem()->IsSpecialItem();
  });
}

// Looks for two adjacent cubes that were chosen from the same ItemGroup, and gives one of them the colour of
// the other, so that they match.
void LevelBuilder::TryCreateAMatch(Level& level) {
  for (const Cell* cell : level.CurrentGrid->WalkOnExistings()) {
    if (!cell->HasItem() || cell->HasCellItem()) continue;
    const ItemType type = cell->CurrentItem()->GetItemType();
    const GroupId group = GroupAt(cell->X, cell->Y);
    if (!IsCube(type) || group == GroupId::None) continue;
    if (TryToChangeGroupItem(level, group, type, cell->X + 1, cell->Y)) return;
    if (TryToChangeGroupItem(level, group, type, cell->X, cell->Y + 1)) return;
  }
}

bool LevelBuilder::TryToChangeGroupItem(Level& level, GroupId group, ItemType type, int x, int y) {
  Cell* cell = level.CurrentGrid->At(x, y);
  if (!cell || !cell->Exists || !cell->HasItem() || cell->HasCellItem() || GroupAt(x, y) != group)
    return false;
  // The cell's piece may be a cage or a wall that contains the cube. Such a piece has to stay.
  if (!IsCube(cell->CurrentItem()->GetItemType())) return false;
  cell->CurrentItem()->RemoveSelf();
  return CreateItemAtCell(type, *cell);
}

}  // namespace game
