#include "items/easter_egg_item.h"

#include "board/item_group.h"
#include "board/level.h"
#include "engine/fields.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/visual_tweens.h"
#include "items/item_resources.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<EasterEggItem> registered{"EasterEggItem"};

constexpr float GlowSeconds = 0.27f, PaintDelay = 0.15f;
// Time until the glow hides the white egg, in seconds.
constexpr float RecolorDelay = 0.09f;
// Index in ItemResources::Sprites. The first picture shows the white egg.
constexpr size_t FirstPaintedSprite = 1;

}  // namespace

void EasterEggItem::Describe(engine::Fields& fields) {
  TransformingItem::Describe(fields);
  fields("BlurSpriteRenderer", BlurSpriteRenderer);
  fields("EggLinesRenderer", EggLinesRenderer);
  fields("EggLinesRenderer2", EggLinesRenderer2);
  fields("MainColors", MainColors);
}

// --- Colour ---

void EasterEggItem::InformToBeExplodedByMatch(MatchType color) {
  if (!IsTransformed()) EffectiveType = color;
}

// Called before a blaster breaks the egg. If the egg is still white, it gets a random colour for its
// explosion.
void EasterEggItem::RemoveAllLayers() {
  TransformingItem::RemoveAllLayers();
  if (!IsColor(EffectiveType)) EffectiveType = MatchType(engine::Random::Visuals().Range(0, MatchTypeCount));
}

// Returns a random cube colour, if possible from Group1.
MatchType EasterEggItem::PickRandomColor() const {
  const ItemGroup* group = CurrentLevel->CurrentItemGroups->Find(GroupId::Group1);
  if (!group) {
    LogManager::Error(LogTags::EasterEgg, "Can not find a match from Group!");
    return MatchType::Blue;
  }
  const MatchType picked = AsMatchType(group->GetRandomItemType());
  return IsColor(picked) ? picked : CurrentLevel->GetRandomCubeColor();
}

// --- Appearance ---

// Paints the white egg.
void EasterEggItem::StartTranformationToNewLayer() {
  if (!IsColor(EffectiveType)) EffectiveType = PickRandomColor();
  PlayAudio(0);
  PlayPaint();
  PlayTransformation("EasterEggTransformation");
  const size_t color = size_t(engine::Index(EffectiveType));
  if (color < MainColors.size()) engine::ColorTo(*BlurSpriteRenderer, MainColors[color], GlowSeconds);
  const size_t sprite = FirstPaintedSprite + color;
  if (Resources && sprite < Resources->Sprites.size())
    engine::CallLater(*this, RecolorDelay, [this, painted = Resources->Sprites[sprite]] {
      CurrentSpriteRenderer->Picture = painted;
    });
}

void EasterEggItem::PlayPaint() {
  if (!Resources || Resources->Particles.empty()) return;
  ParticlePlayer* paint = ParticlePool::PlayParticle(Resources->Particles[0], *this, false);
  if (!paint) return;
  paint->Host().SetPosition(engine::Vec2(0, -0.1f));
  paint->SetColor(EffectiveType);
  paint->Sort(GetSorting().Above(110));
  engine::CallLater(*paint, PaintDelay, [paint] { paint->Play(); });
}

void EasterEggItem::ChangeSorting(Sorting sorting) {
  TransformingItem::ChangeSorting(sorting);
  const Sorting shell = GetSorting();
  shell.Above(1).ApplyTo(BlurSpriteRenderer->Host());
  for (const auto& lines : {EggLinesRenderer, EggLinesRenderer2}) shell.Above(2).ApplyTo(lines->Host());
}

}  // namespace game
