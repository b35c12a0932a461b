#include "items/wall_item.h"

#include "board/fall_manager.h"
#include "board/item_description.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "items/bitmap_number_display.h"
#include "items/can_cast_shadow_component.h"
#include "items/collector_items_controller.h"
#include "items/connected_pieces.h"
#include "items/item_resources.h"
#include "items/wall_effect.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;

const engine::Register<WallItem> registered{"WallItem"};

constexpr int JointOrder = 10, FireworksOrder = 12;
constexpr int HighestFireworksOrder = 1450;  // behind the bubbles
constexpr Vec3 FireworksOffset(-0.02f, -0.123f, 0);
constexpr int OrdersPerRow = 100;
constexpr int MaxCubesWithSparks = 5;
constexpr int DecorationChanceInTen = 6;
constexpr float FuseSeconds = 1.4f, SettleSeconds = 0.5f;

// Indices of pictures in ItemResources::Sprites. The first three show the bricks at the left end, in the
// middle and at the right end of a row.
constexpr size_t LeftEndSprite = 0, MiddleSprite = 1, RightEndSprite = 2;
constexpr size_t LeftJointSprite = 3, MiddleJointSprite = 4, RightJointSprite = 5;
constexpr size_t LeftCornerSprite = 6, RightCornerSprite = 7;
constexpr size_t FirstRibbonSprite = 8, FirstDialSprite = 14;

// Keeps the holds for a moment, so that the uncovered pieces stay in place and can't be tapped yet.
engine::Routine ReleaseLater(std::vector<engine::Hold> holds) { co_await engine::Seconds(SettleSeconds); }

}  // namespace

void WallItem::Describe(engine::Fields& fields) {
  CollectorItem::Describe(fields);
  fields("WallSpriteRenderer", WallSpriteRenderer);
  fields("JointSpriteRenderer", JointSpriteRenderer);
  fields("JointCornerSpriteRenderer", JointCornerSpriteRenderer);
  fields("WallEffects", WallEffects);
  fields("CollectAnimator", CollectAnimator);
  fields("DynamiteRibbonSpriteRenderer", DynamiteRibbonSpriteRenderer);
  fields("DynamiteDialSpriteRenderer", DynamiteDialSpriteRenderer);
  fields("CurrentBitmapNumberDisplay", CurrentBitmapNumberDisplay);
  fields("SparksSmall", SparksSmall);
  fields("SparksBig", SparksBig);
  fields("HitParticle", HitParticle);
}

// --- Creation ---

void WallItem::Configure(const ItemDescription& description) {
  const ItemProperties& properties = description.Properties;
  CollectorItem::Configure(description);
  Group = properties.WallGroup;
  _dynamiteScale = properties.Scale;
  _dynamiteOffset = properties.Offset;
}

void WallItem::SetInnerItem(Item& item) {
  _innerItem = item;
  item.Host().SetActive(false);
}

Item* WallItem::ExtractSubItem() {
  Item* item = std::exchange(_innerItem, nullptr).Get();
  if (!item) return nullptr;
  item->Host().SetActive(true);
  item->UpdateView();
  item->MasterItemExplode = engine::Loop::CurrentFrame();  // protects it from groups in this frame
  return item;
}

CollectorItems& WallItem::Collectors() const { return CollectorItemsController::Instance()->GetWalls(); }

void WallItem::OnBoardBuilt() {
  if (_master) return;
  LinkNeighbours(*CurrentCell());
  RegisterCollector();
  PlaceFireworks();
}

void WallItem::LinkNeighbours(Cell& cell) {
  const auto matches = [&](const WallItem& piece) { return piece.Group == Group && !piece._master; };
  std::vector<PlacedPiece<WallItem>> pieces;
  FindConnectedPieces(&cell, matches, pieces);
  for (const auto& [piece, pieceCell] : pieces) {
    piece->_master = *this;
    piece->UpdateSprites();
    pieceCell->HideBubble();
    _pieces.push_back(*piece);
    _topRow = std::max(_topRow, pieceCell->Y);
  }
}

// Shows the fireworks (CollectTarget and its children) in the middle of the wall.
void WallItem::PlaceFireworks() {
  Vec3 min = Host().WorldPosition(), max = min;
  for (const auto& piece : _pieces) {
    min = glm::min(min, piece->Host().WorldPosition());
    max = glm::max(max, piece->Host().WorldPosition());
  }
  CollectTarget->SetActive(true);
  CollectTarget->SetScale(_dynamiteScale);
  CollectTarget->SetWorldPosition((min + max) * 0.5f + Vec3(_dynamiteOffset, 0));
  CollectTarget->SetPosition(CollectTarget->Position() + FireworksOffset);
  if (IsColor(MatchType)) {
    DynamiteRibbonSpriteRenderer->Picture = Resources->Sprites[FirstRibbonSprite + size_t(Index(MatchType))];
    DynamiteDialSpriteRenderer->Picture = Resources->Sprites[FirstDialSprite + size_t(Index(MatchType))];
  }
  UpdateCollectTargetCount();
  ChangeSorting(_sorting);
}

// --- Filling ---

void WallItem::OnItemCollectCompleted() {
  const bool isFull = AddCollectedCube();
  PlayAudio(0);
  HitParticle->Play();
  UpdateCollectTargetCount();
  PlayHit();
  if (isFull) StartRoutine(ExplodeWall());
}

void WallItem::UpdateCollectTargetCount() {
  const int left = _capacity - _count;
  if (left < 0) return;
  for (const auto& sparks : SparksSmall) sparks->SetActive(left <= MaxCubesWithSparks);
  engine::Node& number = CurrentBitmapNumberDisplay->Host();
  if (left < 10) {  // a single digit has to be centred on the dial
    number.SetScale(0.896f);
    number.SetPosition(Vec2(0.032f, 0.004f));
  }
  CurrentBitmapNumberDisplay->Show(left);
}

void WallItem::PlayHit() {
  CollectAnimator->Set("collect", _waitingCount > 0);
  if (_waitingCount > 0) return;
  CollectAnimator->Set("single_collect", 1);
  StartRoutine(StopHitLater());
}

engine::Routine WallItem::StopHitLater() {
  co_await engine::Seconds(0.1f);
  CollectAnimator->Set("single_collect", 0);
}

// --- Explosion ---

// Waits until it is this wall's turn, lets the fuse burn down, then destroys the wall. Taps have been blocked
// (_tapBlock) since the last cube started to fly to the wall.
engine::Routine WallItem::ExplodeWall() {
  co_await engine::Until([this] { return CanLaunch(); });
  std::vector<engine::Hold> holds;
  holds.push_back(FallManager::IncreaseMechanicAnimation());
  holds.push_back(FallManager::IncreaseWaitingFallBlocker());
  PlayAudio(1);
  for (const auto& sparks : SparksSmall) sparks->SetActive(false);
  for (const auto& sparks : SparksBig) sparks->SetActive(true);
  CollectAnimator->Set("explode", 1);
  co_await engine::Seconds(FuseSeconds);

  holds.push_back(std::move(_tapBlock));
  // The level runs this routine, because the wall's own routines end when the wall is removed.
  CurrentLevel->StartRoutine(ReleaseLater(std::move(holds)));
  FinishLaunch();
  DestroyWall();
}

void WallItem::DestroyWall() {
  CollectTarget->SetActive(false);
  if (Resources) Resources->PlayParticle(1, CollectTarget->WorldPosition());
  ShakePanels(0.2f);
  std::vector<const Cell*> cells;
  const std::vector<engine::Ref<WallItem>> pieces = std::exchange(_pieces, {});
  for (size_t i = pieces.size(); i-- > 0;) {  // the master comes last
    if (!pieces[i]) continue;
    cells.push_back(pieces[i]->CurrentCell());
    pieces[i]->Explode();
  }
  // The released pieces cast shadows, and the pieces above the wall cast shadows on them.
  for (const Cell* cell : cells) {
    CanCastShadowComponent::UpdateShadow(*cell);
    if (cell->JustAboveCell) CanCastShadowComponent::UpdateShadow(*cell->JustAboveCell);
  }
}

// Removes this cell of the wall and releases the piece behind it. A cover on the cell, such as ivy, stays.
void WallItem::Explode() {
  Cell& cell = *CurrentCell();
  Item* inner = ExtractSubItem();
  if (inner) inner->Host().SetParent(Host().Parent());
  ++CurrentLevel->TotalExplodedItemCount;
  CurrentLevel->DecreaseItemCountOnGrid(ItemType::Wall);
  StartExplode();
  cell.SetCurrentItem(nullptr);
  TessaryGrid::CreateSubItem(inner, cell);
  cell.ShowBubble();  // the wall has hidden it
}

// --- Appearance ---

bool WallItem::IsConnected(Direction side) const {
  const Cell* neighbour = CurrentCell()->CurrentGrid->GetCellWithDirection(CurrentCell(), side);
  const auto* piece = PieceOn<WallItem>(neighbour);
  return piece && piece->Group == Group;
}

void WallItem::UpdateSprites() {
  const bool left = IsConnected(Direction::Left), right = IsConnected(Direction::Right);
  size_t bricks = MiddleSprite;
  if (!left)
    bricks = LeftEndSprite;
  else if (!right)
    bricks = RightEndSprite;
  WallSpriteRenderer->Picture = Resources->Sprites[bricks];
  if (IsConnected(Direction::Down)) UpdateJoints(left, right);
  // There can be different decorations for the two ends and the middle.
  const bool isDecorated = engine::Random::Visuals().Range(0, 10) < 5;
  if (isDecorated && !WallEffects.empty())
    WallEffects[std::min(bricks, WallEffects.size() - 1)]->ShowOverlays(DecorationChanceInTen);
}

// Shows the joint to the bricks below.
void WallItem::UpdateJoints(bool hasLeftNeighbour, bool hasRightNeighbour) {
  const std::vector<engine::Picture>& sprites = Resources->Sprites;
  if (!hasLeftNeighbour)
    JointSpriteRenderer->Picture = sprites[LeftJointSprite];
  else if (!hasRightNeighbour)
    JointSpriteRenderer->Picture = sprites[RightJointSprite];
  else if (!IsConnected(Direction::LeftDown))
    JointCornerSpriteRenderer->Picture = sprites[LeftCornerSprite];
  else if (!IsConnected(Direction::RightDown))
    JointCornerSpriteRenderer->Picture = sprites[RightCornerSprite];
  else
    JointSpriteRenderer->Picture = sprites[MiddleJointSprite];
}

void WallItem::ChangeSorting(Sorting sorting) {
  _sorting = sorting;
  sorting.ApplyTo(WallSpriteRenderer->Host());
  sorting.Above(JointOrder).ApplyTo(JointSpriteRenderer->Host());
  sorting.Above(JointOrder).ApplyTo(JointCornerSpriteRenderer->Host());
  for (const auto& effect : WallEffects) effect->UpdateSorting(sorting);
  const int order = std::min(sorting.Order + OrdersPerRow * _topRow, HighestFireworksOrder);
  Sorting{sorting.LayerId, order}.Above(FireworksOrder).ApplyTo(*CollectTarget);
}

}  // namespace game
