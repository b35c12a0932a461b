#include "items/item.h"

#include "board/cell.h"
#include "board/fall_animation.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/picture.h"
#include "items/can_cast_shadow_component.h"
#include "items/collector_item.h"
#include "items/collector_items_controller.h"
#include "items/item_abilities.h"
#include "items/item_resources.h"
#include "items/item_resources_manager.h"
#include "play/blaster_collect_animation.h"
#include "play/collect_animation.h"
#include "play/fall_listener.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "play/shuffle_animation.h"
#include "shell/object_pool.h"
#include "ui/audio_manager.h"

namespace game {

Item::Item() = default;
Item::~Item() = default;

void Item::Describe(engine::Fields& fields) {
  fields("RelativeContainer", RelativeContainer);
  fields("FallListener", FallListener);
}

void Item::AfterPoolInit() {
  _currentCell = nullptr;
  Host().SetScale(1.0f);  // the piece may have been removed during a scale animation
  ReCycled = FilledNewly = IsFalling = false;
  LatestExplode = MasterItemExplode = 0;
  ToBeExplodedBy = ExplodeReason::None;
  int& rockets = IncomingFireworksRocketCount();
  rockets = 0;
  _canRaiseScoreOnExplode = true;
}

void Item::OnItemCreated(Level& level) {
  const ItemType type = GetItemType();
  CurrentLevel = level;
  Resources = ItemResourcesManager::Find(type);
  level.IncreaseItemCountOnGrid(type);
  level.StopRefillIfNeeded(type);
  if (dynamic_cast<IExplodeAware*>(this)) level.ExplodeAwareItem.emplace_back(*this);
  if (dynamic_cast<ITouchAware*>(this)) level.TouchAwareItem.emplace_back(*this);
  _createByFactory = true;
}

// --- Cell and falling ---

Cell* Item::CurrentCell() const { return _currentCell.Get(); }

void Item::SetCurrentCell(Cell* cell) {
  Cell* old = CurrentCell();
  if (cell == old) return;
  _currentCell = cell;
  if (old && old->CurrentItem() == this) old->SetCurrentItem(nullptr);
  if (cell) cell->SetCurrentItem(this);
  OnCellChanged();
}

void Item::OnCellChanged() {
  const Cell* cell = CurrentCell();
  if (!cell) return;
  IsActive = !cell->HasCellItem();
  const Sorting sorting = GetItemSorting(cell->Y);
  ChangeSorting(sorting);
  if (CanCastShadowComponent* shadow = GetShadowCaster()) shadow->ChangeSorting(sorting.Above(-1));
}

void Item::AppendFallAnimation(Cell& target) {
  _wrongAnimation.Kill(true);
  if (!CurrentFallAnimation) CurrentFallAnimation = Host().Add<FallAnimation>();
  CurrentFallAnimation->AppendFallTo(target);
}

// --- Explosion ---

bool Item::AlreadyHit(bool forceSameFrame) {
  const uint64_t frame = engine::Loop::CurrentFrame();
  if (LatestExplode == frame && !forceSameFrame) return true;
  LatestExplode = frame;
  return false;
}

bool Item::TryExplode(bool forceSameFrame) { return !AlreadyHit(forceSameFrame); }

void Item::ExplodeByBlasterItem() {
  Cell* cell = CurrentCell();
  if (!CurrentLevel || !cell) return;
  LatestExplode = 0;
  CurrentLevel->CurrentGrid->ExplodeCell(cell);
}

// --- Removal ---

void Item::StartExplode() {
  StopOtherAnimations();
  PlayExplodeAudio();
  PlayOnExplodeStartedAnimation();
  RemoveSelf();
}

void Item::StartCollect() {
  StopOtherAnimations();
  if (CollectAnimation* flight = GetCollectItem()) flight->StartAnimation();
  PlayExplodeAudio();
  PlayOnExplodeStartedAnimation();
  RemoveSelf();
}

CollectAnimation* Item::GetCollectItem() { return PrepareFlight(Host().WorldPosition(), {}); }

CollectAnimation* Item::PrepareFlight(engine::Vec3 from, engine::Picture picture,
                                      const engine::Template* flight) {
  if (!flight) flight = CurrentLevel->CurrentLevelBuilder->GenericCollectItem;
  engine::Node& node = ObjectPool::Current().Spawn(*flight, from);
  return &node.Get<CollectAnimation>()->Prepare(*CurrentLevel, GetItemType(), GetSorting(), picture,
                                                CurrentCell());
}

void Item::StartCollectToItem(Cell* origin, bool isSpecialItem) {
  StopOtherAnimations();
  CollectorItemsController& collectors = *CollectorItemsController::Instance();
  CollectorItem* collector = collectors.GetBlasters().GetActiveItem(GetMatchType());
  if (!collector) collector = collectors.GetWalls().GetActiveItem(GetMatchType());
  if (collector) {
    const engine::Template& flight = *CurrentLevel->CurrentLevelBuilder->BlasterItemCollectAnimation;
    ObjectPool::Current().Spawn(flight).Get<BlasterCollectAnimation>()->StartAnimation(
        GetItemType(), Host().WorldPosition(), *collector, origin, isSpecialItem, GetSorting());
  } else if (CollectAnimation* flight = GetCollectItem()) {
    flight->StartAnimation();
  }
  PlayExplodeAudio();
  PlayOnExplodeStartedAnimation();
  RemoveSelf();
}

void Item::PlayExplodeAudio() { AudioManager::Play(AudioTag::ClassicExplode, PlayMode::Frame); }

void Item::PlayOnExplodeStartedAnimation() {
  ParticlePool::PlayParticle(&ParticlePool::DefaultExplosion, Host().WorldPosition());
}

void Item::RemoveSelf() {
  if (ReCycled || Host().Destroyed()) return;
  OnBeforeRemove();
  ObjectPool::Current().Recycle(Host());
}

void Item::OnBeforeRemove() {
  _wrongAnimation.Kill(true);
  if (CurrentFallAnimation) CurrentFallAnimation->CleanMe();
  CleanUpResources.Raise();
  CleanUpResources.Clear();
  FallManager::StartRunning();  // other pieces can now fall into the cell
  // The cell now counts as empty. Parts of larger pieces (FakeItem) are never marked, because OnItemCreated
  // isn't called for them.
  if (_createByFactory) ReCycled = true;
  _createByFactory = false;
}

// --- Appearance ---

void Item::PlayWrongMove() {
  if (RelativeContainer) PlayWrongMove(*RelativeContainer);
}

void Item::PlayWrongMove(engine::Node& moved) {
  _wrongAnimation.Kill();
  AudioManager::Play(AudioTag::InvalidTap, PlayMode::Frame);
  constexpr float seconds = 0.035f;  // for each quarter of a swing
  engine::Sequence wobble;
  wobble.Append(engine::RotateTo(moved, 15, seconds)).Join(engine::ScaleTo(moved, 0.93f, seconds));
  wobble.Append(engine::RotateTo(moved, -15, 2 * seconds)).Append(engine::RotateTo(moved, 0, seconds));
  wobble.Append(engine::RotateTo(moved, 15, seconds)).Append(engine::RotateTo(moved, -15, 2 * seconds));
  wobble.Append(engine::RotateTo(moved, 0, seconds)).Join(engine::ScaleTo(moved, 1, seconds));
  _wrongAnimation = wobble;
}

void Item::StopOtherAnimations() {
  _wrongAnimation.Kill(true);
  if (CurrentFallAnimation) CurrentFallAnimation->Cancel();
}

void Item::DoShuffleAnimation(Cell& target, Cell* old) {
  StopOtherAnimations();  // otherwise a fall would carry the piece past the new cell
  SetCurrentCell(&target);
  // Keeps the drawing order of the old row for the first part of the flight.
  if (old) ChangeSorting(GetItemSorting(old->Y));
  ShuffleWith(*this, target, GetItemSorting(target.Y));
}

CanCastShadowComponent* Item::GetShadowCaster() const {
  if (!CanCastShadow()) return nullptr;
  if (!_shadowCaster) _shadowCaster = Host().Get<CanCastShadowComponent>();
  return _shadowCaster.Get();
}

void Item::PlayAudio(size_t index) const {
  if (Resources) Resources->PlayAudio(index);
}

ParticlePlayer* Item::PlayParticle(size_t index, bool playAuto) const {
  return Resources ? Resources->PlayParticle(index, Host().WorldPosition(), playAuto) : nullptr;
}

void Item::PlayParticle(size_t index, MatchType color) const {
  if (Resources) Resources->PlayParticle(index, Host().WorldPosition(), color);
}

ParticlePlayer* Item::PlayParticleOnItem(size_t index) {
  const bool exists = Resources && index < Resources->Particles.size();
  return exists ? ParticlePool::PlayParticle(Resources->Particles[index], *this) : nullptr;
}

// --- Fireworks ---

FireworksPriority Item::GetFireworksPriority() {
  const Cell* cell = CurrentCell();
  const int needed = GetLayerCount() + (cell && cell->HasBubble);
  return IncomingFireworksRocketCount() >= needed ? FireworksPriority::NA : FireworksPriority::P0;
}

FireworksPriority Item::SelectedByFireworks() {
  ++IncomingFireworksRocketCount();
  return GetFireworksPriority();
}

void Item::HitByFireworks() {
  int& rockets = IncomingFireworksRocketCount();
  rockets = std::max(rockets - 1, 0);
}

}  // namespace game
