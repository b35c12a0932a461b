#include "items/jelly_item.h"

#include "board/cell.h"
#include "board/jelly_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "items/item_resources.h"
#include "play/fall_listener.h"
#include "play/particle_player.h"
#include "shell/object_pool.h"

namespace game {
namespace {

const engine::Register<JellyItem> registered{"JellyItem"};
const engine::Register<JellyAnimatorWaiter> registeredWaiter{"JellyAnimatorWaiter"};

constexpr int IdleDirection = 5;
constexpr Sorting HiddenSorting{engine::Layer::Default, -10};

// Animation of a jelly that spreads to one side: number of the clip, index of the splash effect, and drawing
// order relative to the jelly.
struct SpreadClip {
  Direction Side;
  int Number;
  size_t Particle;
  int SortingOffset;
};
constexpr SpreadClip spreadClips[] = {{Direction::Left, 1, 2, 5},
                                      {Direction::Up, 2, 0, 105},
                                      {Direction::Right, 3, 2, 5},
                                      {Direction::Down, 4, 1, -1}};

}  // namespace

void JellyItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("JellyAnimationOwner", JellyAnimationOwner);
}

void JellyItem::OnItemCreated(Level& level) {
  SpriteBasedItem::OnItemCreated(level);
  level.JellyItemManager->Add(*this);
}

void JellyItem::OnBeforeRemove() {
  if (_parentJelly) _parentJelly->AnimationEnded();
  AnimationEnded();
  SpriteBasedItem::OnBeforeRemove();
  if (CurrentLevel) CurrentLevel->JellyItemManager->Remove(*this);
}

bool JellyItem::TryExplode(bool forceSameFrame) {
  if (AlreadyHit(false)) return false;
  CurrentLevel->JellyItemManager->InformJellyExplode();
  return true;
}

void JellyItem::ReactToUpperFall() {
  if (FallListener) FallListener->EndFall(-1);
}

// --- Spreading ---

// Puts a new jelly into the cell. The new jelly stays hidden until the animation has ended.
void JellyItem::PlayJellySpread(Cell& target) {
  Cell* from = CurrentCell();
  const Direction direction = from ? target.GetDirectionTo(from) : Direction::None;
  const auto clip = std::ranges::find(spreadClips, direction, &SpreadClip::Side);
  if (_newJelly || clip == std::end(spreadClips)) return;
  PlayAudio(0);
  StartSpreadAnimation(clip->Number, GetSorting().Order + clip->SortingOffset);

  _replacedItem = target.HasItem() ? target.CurrentItem() : nullptr;
  target.SetCurrentItem(nullptr);
  if (!CurrentLevel->CurrentLevelBuilder->CreateItemAtCell(ItemType::Jelly, target)) return AnimationEnded();
  auto& newJelly = static_cast<JellyItem&>(*target.CurrentItem());
  newJelly.HideUntilComplete(*this);
  _newJelly = newJelly;
  if (ParticlePlayer* splash = Resources->PlayParticle(clip->Particle, target.GetFrozenPosition()))
    splash->Host().SetScale({direction == Direction::Right ? -1.0f : 1.0f, 1, 1});
}

void JellyItem::StartSpreadAnimation(int direction, int order) {
  engine::Node& spread = ObjectPool::Current().Spawn(*Resources->Animators[0], {0, 0, 0}, Host().Parent());
  spread.SetWorldPosition(JellyAnimationOwner->WorldPosition());
  _spreadAnimation = *spread.Get<JellyAnimatorWaiter>();
  _spreadAnimation->Play(*this, direction, order);
}

void JellyItem::HideUntilComplete(JellyItem& parent) {
  _parentJelly = parent;
  RelativeContainer->SetActive(false);
}

// Clears each member, because this function is called again when the jelly is removed.
void JellyItem::AnimationEnded() {
  const engine::Ref<JellyItem> newJelly = std::exchange(_newJelly, nullptr);
  if (newJelly) {
    newJelly->_parentJelly = nullptr;
    newJelly->RelativeContainer->SetActive(true);
  }
  const engine::Ref<JellyAnimatorWaiter> animation = std::exchange(_spreadAnimation, nullptr);
  if (animation) {
    animation->Stop();
    ObjectPool::Current().Recycle(animation->Host());
  }
  const engine::Ref<Item> replacedItem = std::exchange(_replacedItem, nullptr);
  if (replacedItem) replacedItem->RemoveSelf();
}

// --- The spreading animation ---

void JellyAnimatorWaiter::Describe(engine::Fields& fields) {
  fields("SpreadAnimator", SpreadAnimator);
  fields("SpreadingSprite", SpreadingSprite);
  fields.Action("DisplayAtFront",
                [this] { Sorting{engine::Layer::Mechanics, _visibleOrder}.ApplyTo(*SpreadingSprite); });
  fields.Action("InformAnimationEnded", [this] {
    if (_masterJelly) _masterJelly->AnimationEnded();
  });
}

void JellyAnimatorWaiter::Play(JellyItem& master, int direction, int order) {
  _masterJelly = master;
  _visibleOrder = order;
  HiddenSorting.ApplyTo(*SpreadingSprite);
  SpreadAnimator->Set("DIRECTION", direction);
}

void JellyAnimatorWaiter::Stop() {
  _masterJelly = nullptr;
  HiddenSorting.ApplyTo(*SpreadingSprite);
  SpreadAnimator->Set("DIRECTION", IdleDirection);
}

}  // namespace game
