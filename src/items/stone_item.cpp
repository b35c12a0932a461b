#include "items/stone_item.h"

#include "board/fall_manager.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "items/connected_pieces.h"
#include "items/item_resources.h"
#include "play/score_manager.h"

namespace game {
namespace {

const engine::Register<StoneItem> registered{"StoneItem"};

constexpr float RingInterval = 0.1f, RemoveDelay = 0.1f;
constexpr int EffectsOrder = 21, CracksOrder = 31, CrumbsOrder = 32;

// Indices of pictures in ItemResources::Sprites. `edgeSprites` lists the possible pictures for each Edge:
// first those for the upper quarters of a cell, then those for the lower quarters.
constexpr size_t TopLeftCornerSprite = 12, TopRightCornerSprite = 13;
const std::vector<size_t> edgeSprites[][2] = {{{TopLeftCornerSprite}, {4}},
                                              {{11, 18}, {3, 3, 3, 2, 1}},
                                              {{5}, {6}},
                                              {{14}, {7}},
                                              {{15, 16, 17}, {8, 9, 10}}};
constexpr size_t FirstPlantSprite = 19, PlantPairs = 5;
constexpr size_t FirstCracksSprite = 28;  // the cracks; the number of layers is added to this index

constexpr size_t FirstHitSound = 0, HitSound = 1, CrumbleSound = 2;

int RandomBelow(int count) { return engine::Random::Visuals().Range(0, count); }

}  // namespace

void StoneItem::Describe(engine::Fields& fields) {
  AutotileItem::Describe(fields);
  fields("EffectsContainer", EffectsContainer);
  fields("Effects", Effects);
  fields("AnimationParticle", AnimationParticle);
  fields("CurrentAnimator", CurrentAnimator);
}

// --- Hits ---

bool StoneItem::TryExplode(bool forceSameFrame) {
  if (AlreadyHit(forceSameFrame) || TransformToNextLayer()) return false;
  PrepareExplosionOrder(CurrentCell(), 0);
  Master<StoneItem>().NotifyItemCollected();
  if (IsBooster(std::exchange(ToBeExplodedBy, ExplodeReason::None))) ScoreManager::RaiseScore(GetScore());
  return false;
}

// Removes a layer. Returns whether another one is left.
bool StoneItem::TransformToNextLayer() {
  engine::Sprite& cracks = *CurrentSpriteRenderer;
  if (--_layer < 1) {
    cracks.SetEnabled(false);
    return false;
  }
  if (Resources) cracks.Picture = Resources->Sprites[FirstCracksSprite + size_t(_layer)];
  const int earlierHits = InitialLayers - 1 - _layer;
  const bool isFirstHit = earlierHits == 0;
  cracks.Host().SetAngle(isFirstHit ? float(engine::Random::Visuals().Range(-70, 71)) : 0);
  PlayAudio(isFirstHit ? FirstHitSound : HitSound);
  PlayParticle(size_t(earlierHits));  // each hit has its own effect
  if (_layer > 1) return true;
  AnimationParticle->Play();
  CurrentAnimator->Play("StoneItemAnimation2_1");
  return true;
}

// --- Crumbling ---

// Sets the ExplosionOrder of each cell of the stone to its distance from the broken cell.
void StoneItem::PrepareExplosionOrder(Cell* cell, int order) {
  auto* stone = cell && cell->HasItem() ? dynamic_cast<StoneItem*>(cell->CurrentItem()) : nullptr;
  if (!stone || stone->ExplosionOrder <= order) return;
  stone->ExplosionOrder = order;
  for (Cell* neighbour : cell->GetCachedNeigbours(false)) PrepareExplosionOrder(neighbour, order + 1);
}

// Called on the master when one of its pieces has broken. Makes the whole stone crumble.
void StoneItem::NotifyItemCollected() {
  std::vector<StoneItemOder> stones;
  for (const auto& child : _children) {
    if (!child) continue;
    auto& stone = static_cast<StoneItem&>(*child);
    stones.push_back({stone, stone.ExplosionOrder});
  }
  std::ranges::stable_sort(stones, {}, &StoneItemOder::Order);
  CurrentLevel->StartRoutine(StartExplosionChain(std::move(stones)));
}

// Explodes the pieces ring by ring. Pieces that a wall hides belong to no ring and follow one by one.
engine::Routine StoneItem::StartExplosionChain(std::vector<StoneItemOder> stones) {
  const engine::Hold busy = FallManager::IncreaseStatAnimation();
  int ring = 0;
  for (const StoneItemOder& next : stones) {
    if (next.Order != ring) {
      ++ring;  // never reaches the order of hidden pieces, so each of them has to wait
      co_await engine::Seconds(RingInterval);
    }
    if (next.Item) next.Item->StartExplode();
  }
}

void StoneItem::StartExplode() {
  if (std::exchange(_isExploded, true)) return;
  PlayAudio(CrumbleSound);
  CurrentLevel->DecreaseGoal(ItemType::Stone);
  ScoreManager::RaiseScore(GetScore());
  AutotileItem::StartExplode();
}

// Plays the effect with flying debris, unless the piece is inactive because a wall hides it.
void StoneItem::PlayOnExplodeStartedAnimation() {
  if (IsLive()) PlayParticle(4);
}

void StoneItem::RemoveSelf() { CurrentLevel->StartRoutine(RemoveLater(*this)); }

engine::Routine StoneItem::RemoveLater(engine::Ref<StoneItem> stone) {
  const engine::Hold busy = FallManager::IncreaseStatAnimation();
  co_await engine::Seconds(RemoveDelay);
  if (stone) stone->AutotileItem::RemoveSelf();
}

// --- Appearance ---

AutotileItem::QuarterStyle StoneItem::StyleOf(Edge edge, bool right, bool down) const {
  // The light comes from the left, so the upper corners can't be mirrored.
  if (edge == Edge::OuterCorner && !down) return {right ? TopRightCornerSprite : TopLeftCornerSprite, false};
  const std::vector<size_t>& sprites = edgeSprites[size_t(edge)][down];
  return {sprites[size_t(RandomBelow(int(sprites.size())))], right};
}

// Chooses a pair of plants (Effects) and shows each of them with a probability of 40 %.
void StoneItem::OnLinked() {
  const size_t pair = size_t(RandomBelow(PlantPairs));
  for (size_t i = 0; i < Effects.size(); ++i) {
    Effects[i]->Picture = Resources->Sprites[FirstPlantSprite + 2 * pair + i];
    Effects[i]->Host().SetActive(RandomBelow(10) > 5);
  }
  if (RandomBelow(10) >= 5) EffectsContainer->SetScale(engine::Vec3(-1, 1, 1));
}

void StoneItem::ChangeSorting(Sorting sorting) {
  AutotileItem::ChangeSorting(sorting);
  for (size_t i = 0; i < Effects.size(); ++i)
    sorting.Above(EffectsOrder + int(i)).ApplyTo(Effects[i]->Host());
  sorting.Above(CracksOrder).ApplyTo(CurrentSpriteRenderer->Host());
  sorting.Above(CrumbsOrder).ApplyTo(AnimationParticle->Host());
}

}  // namespace game
