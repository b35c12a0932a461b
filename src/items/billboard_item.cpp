#include "items/billboard_item.h"

#include "board/level.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "play/score_manager.h"

namespace game {
namespace {

const engine::Register<BillboardItem> registered{"BillboardItem"};

constexpr int PlugOrder = 60, PanelOrder = 70, GlowOrder = 101;

}  // namespace

void BillboardItem::Describe(engine::Fields& fields) {
  AutotileItem::Describe(fields);
  fields("PlugSpriteRenderer", PlugSpriteRenderer);
  fields("GlowSpriteRenderer", GlowSpriteRenderer);
}

void BillboardItem::OnItemCreated(Level& level) {
  AutotileItem::OnItemCreated(level);
  // Starts at a random point of the clip, so that neighbouring lights don't pulse in step.
  if (auto* animator = Host().Get<engine::Animator>())
    animator->Play("Lit", engine::Random::Visuals().Value());
}

// --- Hits ---

// Switches off the light. Returns false even then, because the piece stays until all lights are off.
bool BillboardItem::TryExplode(bool forceSameFrame) {
  ++_hitCount;
  if (AlreadyHit(forceSameFrame) || _isCollected) return false;
  _isCollected = true;
  CurrentLevel->DecreaseGoal(ItemType::Billboard);
  CurrentSpriteRenderer->SetEnabled(false);
  GlowSpriteRenderer->SetEnabled(false);
  PlayParticle(0);
  PlayAudio(0);
  if (IsBooster(ToBeExplodedBy)) ScoreManager::RaiseScore(GetScore());
  ToBeExplodedBy = ExplodeReason::None;
  Master<BillboardItem>().NotifyItemCollected();
  return false;
}

void BillboardItem::NotifyItemCollected() {
  if (++_collectCount < int(_children.size())) return;
  PlayAudio(1);
  for (const auto& child : std::exchange(_children, {}))
    if (child) child->StartExplode();
}

// Plays the effect with sparks, unless the piece is inactive because a wall hides it.
void BillboardItem::PlayOnExplodeStartedAnimation() {
  if (IsLive()) PlayParticle(1);
}

// --- Appearance ---

// Returns the picture for one quarter of the cell. Each Edge has two pictures: one for the upper quarters,
// one for the lower ones.
AutotileItem::QuarterStyle BillboardItem::StyleOf(Edge edge, bool right, bool down) const {
  return {2 * size_t(edge) + down, right};
}

void BillboardItem::MakeRoomForInnerCorner(bool down) {
  CurrentSpriteRenderer->Host().SetPosition(engine::Vec2(0, down ? -0.15f : -0.03f));
  PlugSpriteRenderer->Host().SetPosition(engine::Vec2(0, down ? -0.1f : -0.052f));
}

void BillboardItem::ChangeSorting(Sorting sorting) {
  AutotileItem::ChangeSorting(sorting);
  sorting.Above(PlugOrder).ApplyTo(PlugSpriteRenderer->Host());
  sorting.Above(PanelOrder).ApplyTo(CurrentSpriteRenderer->Host());
  sorting.Above(GlowOrder).ApplyTo(GlowSpriteRenderer->Host());
}

}  // namespace game
