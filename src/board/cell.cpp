#include "board/cell.h"

#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "items/bubble_animation.h"
#include "items/bubble_controller.h"
#include "items/can_cast_shadow_component.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "levels/item_catalogue.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/statistics.h"

namespace game {
namespace {

const engine::Register<Cell> registered{"Cell"};

// Creates a piece from one of the groups. Tries a random group first, chosen by weight, then the others in
// order. If all weights are 0, starts with the first group.
Item* CreateItemFromGroups(Level& level, const std::vector<GroupId>& ids, const std::vector<int>& weights) {
  const size_t first = size_t(std::max(Statistics::GetRandomWeightedIndex(weights), 0));
  for (size_t i = 0; i < ids.size(); ++i)
    if (Item* item = level.GetItemByGroupId(ids[(first + i) % ids.size()])) return item;
  return nullptr;
}

}  // namespace

Cell::Cell() = default;
Cell::~Cell() = default;

void Cell::Describe(engine::Fields& fields) {
  fields("Collider", Collider);
  fields("BubbleSpriteRenderer", BubbleSpriteRenderer);
  fields("Borders", Borders);
}

std::string Cell::ToString() const { return engine::Format("[Cell: X={0}, Y={1}]", X, Y); }

// --- Position ---

Cell::Neighbours Cell::CalculateNeigbours(bool includeCorners) const {
  using enum Direction;
  Neighbours neighbours;
  for (Direction side : {Left, LeftUp, Up, RightUp, Right, RightDown, Down, LeftDown}) {
    const CellOffset step = ToOffset(side);
    if (!includeCorners && step.X != 0 && step.Y != 0) continue;
    Cell* neighbour = CurrentGrid->At(X + step.X, Y + step.Y);
    if (neighbour && neighbour->Exists) neighbours.push_back(neighbour);
  }
  return neighbours;
}

std::span<Cell* const> Cell::GetCachedNeigbours(bool includeCorners) {
  std::optional<Neighbours>& cached = _cachedNeighbours[includeCorners];
  if (!cached) cached = CalculateNeigbours(includeCorners);
  return {cached->data(), cached->size()};
}

Direction Cell::GetDirectionTo(const Cell* cell) const {
  return cell ? ToDirection(X - cell->X, Y - cell->Y) : Direction::None;
}

void Cell::FreezePosition() {
  _frozenPosition = Host().WorldPosition();
  _frozenLocalPosition = Host().Position();
}

// --- Piece ---

Item* Cell::CurrentItem() const { return _currentItem.Get(); }

void Cell::SetCurrentItem(Item* item) {
  Item* old = CurrentItem();
  if (item == old) return;
  _currentItem = item;
  if (old && old->CurrentCell() == this) old->SetCurrentCell(nullptr);
  if (item) item->SetCurrentCell(this);
}

bool Cell::HasItem() const {
  const Item* item = CurrentItem();
  return item && !item->ReCycled;
}

bool Cell::CanItemFallFromThisCell() const { return !HasItem() || CurrentItem()->CanFall(); }

void Cell::UpdateFall(Cell& target) {
  if (HasCellItem()) CellItem()->UpdateOnFallBehind();
  if (!target.HasCellItem()) return;
  const Cell* below = target.FirstExistingBottomCell;
  const bool stopsThere = !below || (below->HasItem() && !below->CurrentItem()->IsFalling);
  if (stopsThere) target.CellItem()->UpdateOnFallBehind();
}

void Cell::ReserveForItem(ItemType itemType) {
  if (ReservedForGeneratorItem()) return;
  _reservedItemType = itemType;
  _reservation = RejectsFallInside();
}

void Cell::ApplyReservedItem() {
  // Releases the reservation when this function ends, even if the piece can't be placed.
  const engine::Hold reservation = std::move(_reservation);
  const ItemType itemType = std::exchange(_reservedItemType, ItemType::None);
  if (!reservation || itemType == ItemType::None) return;
  try {
    PlaceReservedItem(itemType);
  } catch (const std::exception& error) {
    LogManager::Error(LogTags::Cell, "Apply Reserved Item Error:{0}", error.what());
  }
}

void Cell::CancelReservation() {
  _reservedItemType = ItemType::None;
  _reservation.Release();
}

void Cell::PlaceReservedItem(ItemType itemType) {
  Level& level = *CurrentGrid->CurrentLevel;
  if (HasItem()) {
    const ItemType oldType = CurrentItem()->GetItemType();
    CurrentItem()->RemoveSelf();
    level.DecreaseItemCountOnGrid(oldType);
    // Counts the old piece as collected, because the level may no longer supply pieces of its type.
    if (level.GetGoalFromItemType(oldType)) level.DecreaseGoal(oldType);
  }
  level.CurrentLevelBuilder->CreateItemAtCell(itemType, *this);
  CanCastShadowComponent::CastShadowIfPossible(*this);
  PlayPopAnimation();
}

void Cell::PlayPopAnimation() {
  _pieceAnimation.Kill();
  if (!HasItem()) return;
  Item& item = *CurrentItem();
  item.BringToFront();
  item.Host().SetScale(1.0f);
  engine::Sequence pop;
  for (float scale : {0.85f, 1.1f, 0.95f, 1.05f, 1.0f})
    pop.Append(
        engine::ScaleTo(item.Host(), engine::Vec3(scale, scale, 1), 0.1f).SetEase(engine::Ease::Linear));
  pop.SetOwner(*this).OnComplete([this] {
    if (HasItem()) CurrentItem()->SendToBack();
  });
  _pieceAnimation = pop;
}

// --- Item that covers the piece ---

Item* Cell::CellItem() const { return _cellItem.Get(); }
Item* Cell::GetHitTarget() const { return HasCellItem() ? CellItem() : HasItem() ? CurrentItem() : nullptr; }

void Cell::AddCellItem(TiledEditorId id, Level& level) {
  if (HasCellItem()) return;
  const ItemType type = AsItemType(id);
  if (!GetItemInfo(type).IsPartOfCell)
    return LogManager::Error(LogTags::LevelBuilder, "{0} cannot cover {1}.", Name(type), ToString());
  const ItemResources* resources = ItemResourcesManager::Find(type);
  if (!resources || !resources->Prefab) return;
  engine::Node& node = resources->Prefab->Instantiate(&Host(), {0, 0, 0});
  Item* item = node.Get<Item>();
  if (!item) {
    LogManager::Error(LogTags::LevelBuilder, "The template of {0} contains no piece.", Name(type));
    node.Destroy();
    return;
  }
  _cellItem = *item;
  item->OnItemCreated(level);
  item->SetMasterCell(this);
}

bool Cell::ExplodeCellItem() {
  if (!HasCellItem() || !CellItem()->TryExplode(false)) return false;
  if (HasItem()) CurrentItem()->OnCellItemExploded();
  return true;
}

void Cell::ExplodeCellItemWithBlaster() {
  if (HasCellItem()) CellItem()->TryExplode(false);
  _cellItem = nullptr;
}

void Cell::OnCellGridChange(TessaryGrid& grid) {
  if (HasCellItem()) CellItem()->OnCellGridChange(grid);
}

// --- Bubble ---

void Cell::AddBubble(bool isReserved) {
  ++BubbleController::Instance()->BubbleCount;
  ReservedForBubble = isReserved;
  if (isReserved) return;
  HasBubble = true;
  ShowBubble();
}

void Cell::ApplyReservedBubble(BubbleAnimation* animation) {
  if (!ReservedForBubble) return;
  ReservedForBubble = false;
  HasBubble = true;
  ShowBubble(animation);
}

void Cell::ShowBubble(BubbleAnimation* animation) {
  if (!HasBubble) return;
  BubbleSpriteRenderer->SetEnabled(true);
  if (!animation) return;
  _bubbleAnimation.Kill();
  _bubbleAnimation = animation->ShowBubble(*BubbleSpriteRenderer);
}

void Cell::HideBubble() {
  if (HasBubble) BubbleSpriteRenderer->SetEnabled(false);
}

void Cell::RemoveBubble() {
  if (!HasBubble) return;
  HasBubble = false;
  LastBubbleRemoved = engine::Loop::CurrentFrame();
  BubbleSpriteRenderer->SetEnabled(false);
  if (const ItemResources* resources = ItemResourcesManager::Find(ItemType::Bubble)) {
    resources->PlayParticle(0, _frozenPosition);
    resources->PlayAudio(size_t(engine::Random::Visuals().Range(0, 3)));
  }
  CurrentGrid->CurrentLevel->DecreaseGoal(ItemType::Bubble);
}

void Cell::ShakeBubble() {
  if (!HasBubble) return;
  _bubbleAnimation.Kill();
  engine::Sequence shake;
  const auto squash = [&](float yScale, float seconds, engine::Ease ease) {
    const engine::Vec3 scale(1 / yScale, yScale, 1);
    shake.Append(engine::ScaleTo(BubbleSpriteRenderer->Host(), scale, seconds).SetEase(ease));
  };
  squash(0.9f, 0.05f, engine::Ease::OutQuad);
  squash(1.06f, 0.08f, engine::Ease::OutQuad);
  squash(0.95f, 0.05f, engine::Ease::OutQuad);
  squash(1.03f, 0.04f, engine::Ease::OutQuad);
  squash(1, 0.05f, engine::Ease::InQuad);
  _bubbleAnimation = shake;
}

int Cell::GetBubbleScoreIfPossible() const {
  const uint64_t frame = engine::Loop::CurrentFrame();
  return frame != 0 && LastBubbleRemoved == frame ? Constants::ScoreBubbleCleared : 0;
}

// --- Touch ---

void Cell::ShowHighlight() {
  if (!Exists || !HasItem()) return;
  const std::optional<MatchGroup> group = CurrentGrid->GetMatch(this);
  if (!group || !group->CanMatchExplode) return;
  for (const Cell* cell : group->AllCells) {
    Item* item = cell->CurrentItem();
    if (item && item->CanShowCurrentlyUnderTap())
      dynamic_cast<ICanShowCurrentlyUnderTap&>(*item).ShowCurrentlyUnderTap();
  }
}

// --- Refill ---

void Cell::AddFillGroupId(GroupId id, int ratio) {
  const int before = _refillGroupWeights.empty() ? 0 : _refillGroupWeights.back();
  _refillGroupWeights.push_back(before + std::clamp(ratio, 0, 100));
  _refillGroupIds.push_back(id);
}

void Cell::AddIntervalGroupId(GroupId id) { _intervalRefillGroupIds.push_back(id); }

Item* Cell::CreateRefillItem() {
  if (_refillGroupIds.empty()) return nullptr;
  Level& level = *CurrentGrid->CurrentLevel;
  std::deque<ItemDescription>& predefined = level.PreDefinedFills[size_t(X)];
  if (!predefined.empty()) {
    const ItemDescription next = std::move(predefined.front());
    predefined.pop_front();
    return level.CurrentLevelBuilder->CreateItem(next);
  }
  const GroupId dueGroup = level.GetIntervalCompletedGroups(_intervalRefillGroupIds);
  if (dueGroup != GroupId::None) return level.GetItemByGroupId(dueGroup);
  return CreateItemFromGroups(level, _refillGroupIds, _refillGroupWeights);
}

}  // namespace game
