#include "items/potion_item.h"

#include "board/cell.h"
#include "board/item_description.h"
#include "board/level.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "engine/visual_tweens.h"
#include "items/item_resources.h"
#include "levels/item_catalogue.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"

namespace game {
namespace {

const engine::Register<PotionItem> registered{"PotionItem"};

constexpr float TransformSeconds = 0.5f;
// The old colour doesn't fade completely. Otherwise, the potion would be transparent during the change.
constexpr float OldColorAlpha = 0.8f;
constexpr int DropAnimations = 3, TransformSounds = 3;

constexpr engine::Color Rgb(int red, int green, int blue) {
  return {float(red) / 255, float(green) / 255, float(blue) / 255};
}
constexpr engine::Color SurfaceColors[] = {Rgb(254, 246, 195), Rgb(252, 164, 153), Rgb(170, 229, 253),
                                           Rgb(220, 253, 186), Rgb(229, 178, 252), Rgb(253, 210, 154)};

}  // namespace

void PotionItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("InnerSpriteRenderer", InnerSpriteRenderer);
  fields("InnerNextSpriteRenderer", InnerNextSpriteRenderer);
  fields("SurfaceSpriteRenderer", SurfaceSpriteRenderer);
  fields("SurfaceNextSpriteRenderer", SurfaceNextSpriteRenderer);
}

void PotionItem::Configure(const ItemDescription& description) {
  const int variant = VariantOf(ItemType::Potion, description.TiledEditorId);
  _matchType = variant < 0 ? MatchType::None : MatchType(variant);
}

// Adds the potion to the level. If its colour isn't one of the level's potion colours, it gets a random one
// of them.
void PotionItem::OnItemCreated(Level& level) {
  SpriteBasedItem::OnItemCreated(level);
  _currentIndex = level.GetPotionMatchTypeIndex(_matchType);
  if (_currentIndex < 0) _matchType = level.GetRandomMatchType(_currentIndex);
  ShowColor();
}

// Called at the end of each turn. Changes the potion to the next colour, unless something covers it.
void PotionItem::ExplosionOccured(int movesLeft) {
  if (CurrentCell() && CurrentCell()->HasCellItem()) return;
  _transformSequence.Kill(true);
  _matchType = CurrentLevel->GetNextMatchType(_currentIndex);  // also advances the index
  if (IsColor(_matchType))
    PlayTransformAnimation();
  else
    ShowColor();
}

// --- Appearance ---

void PotionItem::ShowColor() {
  const bool isColored = IsColor(_matchType);
  for (const auto& part : {InnerSpriteRenderer, SurfaceSpriteRenderer}) part->SetEnabled(isColored);
  for (const auto& part : {InnerNextSpriteRenderer, SurfaceNextSpriteRenderer}) part->Color.A = 0;
  if (!isColored) return;
  const size_t color = size_t(engine::Index(_matchType));
  InnerSpriteRenderer->Picture = Resources->Sprites[color];
  InnerSpriteRenderer->Color.A = 1;
  SurfaceSpriteRenderer->Color = SurfaceColors[color];
}

void PotionItem::PlayTransformAnimation() {
  const size_t color = size_t(engine::Index(_matchType));
  InnerNextSpriteRenderer->Picture = Resources->Sprites[color];
  SurfaceNextSpriteRenderer->Color = SurfaceColors[color].WithAlpha(0);

  engine::Sequence change(*this);
  for (const auto& part : {InnerSpriteRenderer, SurfaceSpriteRenderer})
    change.Insert(0, engine::FadeTo(*part, OldColorAlpha, TransformSeconds));
  for (const auto& part : {InnerNextSpriteRenderer, SurfaceNextSpriteRenderer})
    change.Insert(0, engine::FadeTo(*part, 1, TransformSeconds));
  change.OnComplete([this] { ShowColor(); });
  _transformSequence = change;

  PlayAudio(size_t(engine::Random::Visuals().Range(0, TransformSounds)));
  if (ParticlePlayer* glow = ParticlePool::PlayParticle(Resources->Particles[0], *this, false)) {
    glow->SetColor(_matchType);
    glow->Play();
  }
}

void PotionItem::OnFallEnded() {
  const int drop = engine::Random::Visuals().Range(1, DropAnimations + 1);
  CurrentAnimator->Play(engine::Format("PotionDropAnimation{0}", drop));
}

}  // namespace game
