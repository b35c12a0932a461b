#include "items/blaster_item.h"

#include <string>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/item_description.h"
#include "board/level.h"
#include "board/match_group.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/can_cast_shadow_component.h"
#include "items/collector_items_controller.h"
#include "items/fake_item.h"
#include "items/item_resources.h"
#include "play/score_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

using engine::Ease;
using engine::Sequence;
using engine::Vec2;
using engine::Vec3;

const engine::Register<BlasterItem> registered{"BlasterItem"};

constexpr int MarkerOrder = 200, FrontOrder = 3000;
// Vertical position of the ink: InkBottom in an empty blaster, up to InkRise higher while it fills, and
// InkRiseWhenFull higher when it is full. InkScale: vertical scale of the ink in a full blaster.
constexpr float InkBottom = -0.314f, InkRise = 0.28f, InkRiseWhenFull = 0.314f, InkScale = 0.65f;
constexpr float SecondsPerCell = 0.07f;  // flight time per cell
constexpr float ExitDistance = 14;  // cells to fly after the last hit, so that the blaster leaves the screen
constexpr float ShakeDelay = 0.12f, TakeOffDelay = 0.4f;  // after the launch, and after the shake
constexpr float TrailSeconds = 2;                         // until the trail is out of sight, too
constexpr size_t CollectSound = 0, LaunchSound = 1;
constexpr size_t SidewaysLaunchEffect = 0, UprightLaunchEffect = 1;

// Ink colours, in the order of MatchType. There is no orange blaster.
constexpr engine::Color inkColors[] = {{1, 0.753f, 0.118f},
                                       {0.914f, 0.18f, 0.286f},
                                       {0.137f, 0.533f, 0.933f},
                                       {0.302f, 0.71f, 0.208f},
                                       {0.569f, 0.282f, 0.863f}};

bool IsVertical(Direction direction) { return ToOffset(direction).X == 0; }
// Whether a blaster that points in this direction has its tip in the second of its two cells: the upper or
// the right one.
bool IsHeadInSecondCell(Direction direction) {
  return direction == Direction::Up || direction == Direction::Right;
}

// A piece in the path of the blaster, with the points that it was worth before the hit. Special items are
// worth 0, because they score by themselves.
struct BlasterHit {
  explicit BlasterHit(Item* item)
      : Piece(item), Score(item && !item->IsSpecialItem() ? item->GetScore() : 0) {}
  // Returns the points for the hit, or 0 if the hit had no effect.
  int ScoreGained() const {
    const bool isTaken = !Piece || !Piece->CurrentCell() ||
                         (Piece->CanGenerateScoreOnEachTryExplode() && Piece->CanGenerateScoreThisTurn());
    return isTaken ? Score : 0;
  }
  engine::Ref<Item> Piece;
  int Score;
};

}  // namespace

void BlasterItem::Describe(engine::Fields& fields) {
  CollectorItem::Describe(fields);
  fields("BlasterTransform", BlasterTransform);
  fields("FillLayer", FillLayer);
  fields("ColoredSpriteRenderers", ColoredSpriteRenderers);
  fields("TrailParticles", TrailParticles);
  fields("CollectParticle", CollectParticle);
  fields("CollectHitParticle", CollectHitParticle);
  fields("FakeItem", FakeItem);
  fields("CurrentAnimator", CurrentAnimator);
  fields.Action("PlayCollectParticle", [this] { PlayCollectParticle(); });
}

// --- Creation ---

void BlasterItem::Configure(const ItemDescription& description) {
  CollectorItem::Configure(description);
  _direction = description.Properties.Direction;
  ApplyDirection();
  ChangeColor();
  RegisterCollector();
}

void BlasterItem::ApplyDirection() {
  const bool isVertical = IsVertical(_direction);
  constexpr float angles[] = {0, 0, 180, 0, 90, 0, 0, 270, 0};  // by direction
  BlasterTransform->SetAngle(angles[Index(_direction)]);
  BlasterTransform->SetPosition(isVertical ? Vec2(0, 0.5f) : Vec2(0.5f, 0));
  FakeItem->Host().SetPosition(isVertical ? Vec2(0, 1) : Vec2(1, 0));
}

void BlasterItem::ChangeColor() {
  const size_t color = size_t(Index(MatchType));
  if (color >= std::size(inkColors))
    return LogManager::Error(LogTags::BlasterItem, "Error Changing color. Match type:{0} is not valid",
                             Name(MatchType));
  FillLayer->Color = inkColors[color];
  for (const auto& effect : {TrailParticles, CollectParticle, CollectHitParticle})
    effect->Color = inkColors[color];
  constexpr std::string_view parts[] = {"_tail", "_nose", "_body"};  // in the order of the renderers
  for (size_t i = 0; i < std::size(parts); ++i)
    ColoredSpriteRenderers[i]->Picture =
        engine::Picture("items/blaster_" + std::string(PictureColor(MatchType)) + std::string(parts[i]));
}

CollectorItems& BlasterItem::Collectors() const {
  return CollectorItemsController::Instance()->GetBlasters();
}

void BlasterItem::SetCurrentCell(Cell* cell) {
  CollectorItem::SetCurrentCell(cell);
  const Direction second = IsVertical(_direction) ? Direction::Up : Direction::Right;
  FakeItem->SetCurrentCell(cell ? cell->CurrentGrid->GetCellWithDirection(cell, second) : nullptr);
}

void BlasterItem::OnBeforeRemove() {
  CollectorItem::OnBeforeRemove();
  SetCurrentCell(nullptr);
  _selectedCells.clear();
}

// --- Filling ---

void BlasterItem::OnItemCollectCompleted() {
  // If several cubes arrive together, only the first one makes a sound.
  if (!_hasPendingCubes) {
    CollectHitParticle->Play();
    PlayAudio(CollectSound);
  }
  const bool isFull = AddCollectedCube();  // this cube is no longer in flight
  _hasPendingCubes = _waitingCount > 0;
  CurrentAnimator->Play("BlasterCollectAnimation");
  if (_hasPendingCubes) return;
  UpdateFill();
  if (isFull) _fillSequence.OnComplete([this] { StartRoutine(StartExplodeAnimation()); });
}

void BlasterItem::PlayCollectParticle() { CollectParticle->Play(); }

void BlasterItem::UpdateFill() {
  const float filled = std::min(float(_count) / float(_capacity), 1.0f);
  const float rise = _count < _capacity ? InkRise : InkRiseWhenFull;  // leaves a gap until it is full
  engine::Node& ink = FillLayer->Host();
  _fillSequence.Kill();
  Sequence fill;
  fill.Insert(0.2f, engine::MoveToY(ink, rise * filled + InkBottom, 0.6f).SetEase(Ease::OutBounce));
  fill.Insert(0.2f, engine::ScaleToY(ink, filled * InkScale, 0.6f).SetEase(Ease::OutBounce));
  _fillSequence = fill.SetOwner(*this);
}

// --- Firing ---

engine::Routine BlasterItem::StartExplodeAnimation() {
  co_await engine::Until([this] { return CanLaunch(); });
  engine::Hold shuffles =
      HintManager::Instance() ? HintManager::Instance()->IncreaseShuffleBlocker() : engine::Hold();
  engine::Hold animation = FallManager::IncreaseMechanicAnimation();
  engine::Hold falls = FallManager::IncreaseWaitingFallBlocker();
  _tapBlock.Release();
  BringToFront();
  PlayLaunch();
  co_await engine::Seconds(ShakeDelay);
  ShakePanels(0.1f);
  co_await engine::Seconds(TakeOffDelay);
  const Sequence sweep = CreateAnimation();
  LeaveCells();
  co_await sweep;

  ScoreManager::RaiseScore(ScoreGained);
  _selectedCells.clear();
  animation.Release();
  falls.Release();
  shuffles.Release();
  FinishLaunch();
  const Vec3 target =
      Host().Position() + ExitDistance * Vec3(ToOffset(_direction).X, ToOffset(_direction).Y, 0);
  engine::MoveTo(Host(), target, ExitDistance * SecondsPerCell).SetEase(Ease::Linear);
  co_await engine::Seconds(TrailSeconds);
  TrailParticles->Stop();
  RemoveSelf();
}

void BlasterItem::PlayLaunch() {
  PlayAudio(LaunchSound);
  // Particles burst out of the blaster's tail.
  const CellOffset step = ToOffset(_direction);
  const float behind = IsHeadInSecondCell(_direction) ? -0.5f : -1.5f;
  const Vec3 tail = Host().WorldPosition() + behind * Vec3(step.X, step.Y, 0);
  const size_t effect = IsVertical(_direction) ? UprightLaunchEffect : SidewaysLaunchEffect;
  if (Resources) Resources->PlayParticle(effect, tail);
  CurrentAnimator->Play("BlasterLaunchAnimation");
  TrailParticles->Host().SetActive(true);
  TrailParticles->Play();
}

// Returns the flight over the board. The blaster hits each cell as soon as it starts to move towards that
// cell.
Sequence BlasterItem::CreateAnimation() {
  Sequence sweep;
  const Cell* ownCell = CurrentCell();
  if (!ownCell) return sweep;
  const bool isHeadInSecondCell = IsHeadInSecondCell(_direction);
  const Cell* head = isHeadInSecondCell ? FakeItem->CurrentCell() : ownCell;
  const CellOffset step = ToOffset(_direction);
  // The flight ends when the blaster's own cell is just off the board: at MaxBoardSize or at -1.
  const int start = IsVertical(_direction) ? ownCell->Y : ownCell->X;
  const int distance = isHeadInSecondCell ? MaxBoardSize - start : start + 1;
  for (int i = 1; i <= distance; ++i) {
    Cell* cell = head ? ownCell->CurrentGrid->At(head->X + i * step.X, head->Y + i * step.Y) : nullptr;
    if (cell && cell->Exists) {
      BlockFallsInto(*cell);
      sweep.AppendCallback([this, cell] { ExplodeCell(*cell); });
    }
    const Vec3 next = Host().Position() + float(i) * Vec3(step.X, step.Y, 0);
    sweep.Append(engine::MoveTo(Host(), next, SecondsPerCell).SetEase(Ease::Linear));
  }
  sweep.SetOwner(*this);
  return sweep;
}

// Takes the blaster out of its two cells. Nothing falls into them until the flight is over.
void BlasterItem::LeaveCells() {
  Cell* ownCell = CurrentCell();
  if (!ownCell) return;
  Cell* secondCell = FakeItem->CurrentCell();
  for (const Item* part : {static_cast<Item*>(this), static_cast<Item*>(FakeItem.Get())})
    if (CanCastShadowComponent* shadow = part->GetShadowCaster()) shadow->HideShadow();
  SetCurrentCell(nullptr);
  BlockFallsInto(*ownCell);
  if (secondCell) BlockFallsInto(*secondCell);
}

void BlasterItem::BlockFallsInto(Cell& cell) { _selectedCells.push_back(cell.RejectsFallInside()); }

void BlasterItem::ExplodeCell(Cell& cell) {
  cell.ExplodeCellItemWithBlaster();
  if (cell.HasItem()) ExplodeItem(*cell.CurrentItem());
  cell.RemoveBubble();
}

// Hits a piece, and also the piece inside if it is a cage. Adds the points for both to ScoreGained.
void BlasterItem::ExplodeItem(Item& item) {
  Item* caged = item.GetItemType() == ItemType::Cage ? item.GetSubItem() : nullptr;
  // Must be created before the hit, because they record what the pieces are worth.
  const BlasterHit hits[] = {BlasterHit(&item), BlasterHit(caged)};
  item.PreventRaiseScore();
  item.ExplodeByBlasterItem();
  for (const BlasterHit& hit : hits) {
    ScoreGained += hit.ScoreGained();
    if (hit.Piece) hit.Piece->AllowRaiseScore();
  }
}

// --- Appearance ---

void BlasterItem::ChangeSorting(Sorting sorting) {
  _sorting = sorting;
  sorting.Above(MarkerOrder).ApplyTo(*BlasterTransform);
}

void BlasterItem::BringToFront() { ChangeSorting(_sorting.Above(FrontOrder)); }

}  // namespace game
