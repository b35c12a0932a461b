#include "items/disco_ball_item.h"

#include <string>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/item_description.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/sprite.h"
#include "levels/item_catalogue.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Ref;
using engine::Seconds;

namespace {

const engine::Register<DiscoBallItem> registered{"DiscoBallItem"};

constexpr float RaySeconds = 0.2f, RayInterval = 0.05f;
constexpr float ChargeDelay = 0.5f, ChargeSeconds = 0.65f;  // between the last ray and the explosion

bool CanBeTarget(const Cell& cell, MatchType color) {
  if (cell.HasCellItem() || !cell.HasItem() || cell.ReservedForGeneratorItem()) return false;
  Item& item = *cell.CurrentItem();
  return item.GetMatchType() == color && item.CanBeEffectedByDiscoBall() &&
         item.IncomingFireworksRocketCount() == 0;
}

ParticlePlayer* PlayColoredParticle(ParticlePool::Effect effect, engine::Vec3 position, MatchType color) {
  ParticlePlayer* player = ParticlePool::PlayParticle(effect, position, false);
  if (!player) return nullptr;
  player->SetColor(color);
  player->Play();
  return player;
}

}  // namespace

void DiscoBallItem::Configure(const ItemDescription& description) {
  const auto color = MatchType(VariantOf(ItemType::DiscoBall, description.TiledEditorId));
  SetTintColor(IsColor(color) ? color : LevelBuilder::ActiveLevel()->GetRandomCubeColor());
}

void DiscoBallItem::SetTintColor(MatchType color) {
  EffectiveItemType = color;
  CurrentSpriteRenderer->Picture = engine::Picture(
      IsColor(color) ? "items/disco_ball_" + std::string(PictureColor(color)) : "items/disco_ball");
}

void DiscoBallItem::AfterPoolInit() {
  SpecialItem::AfterPoolInit();
  _raysEnded = false;
}

void DiscoBallItem::OnBeforeRemove() {
  SpecialItem::OnBeforeRemove();
  _fallBlocker.Release();
  _mechanicAnimation.Release();
}

// Marks the cubes of the disco ball's colour as targets. Returns their cells in the order in which the rays
// are sent, or nothing if the disco ball has no colour.
std::vector<Ref<Cell>> DiscoBallItem::FindAndMarkTargets() const {
  std::vector<Ref<Cell>> targets;
  if (!IsColor(EffectiveItemType)) return targets;
  for (Cell* cell : CurrentLevel->CurrentGrid->WalkOnExistings())
    if (CanBeTarget(*cell, EffectiveItemType)) targets.emplace_back(cell);
  for (const Ref<Cell>& target : targets) target->CurrentItem()->ToBeExplodedBy = ExplodeReason::Disco;
  engine::Random::Gameplay().Shuffle(targets);
  return targets;
}

engine::Routine DiscoBallItem::ExplodeCells() {
  ChangeSorting(game::GetSorting(DefinedSorting::DiscoBallExplode));
  if (ShouldBlockFalls()) _fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  _mechanicAnimation = FallManager::IncreaseMechanicAnimation();
  const std::vector<Ref<Cell>> targets = FindAndMarkTargets();
  co_await Seconds(0.1f);

  auto& sounds = Host().GetOrAdd<engine::AudioSource>();
  for (const Ref<Cell>& target : targets) {
    StartRoutine(SendRay(target));
    AudioManager::Play(AudioTag::ItemSpecialDiscoRay, PlayMode::Multiple, &sounds);
    co_await Seconds(RayInterval);
  }
  co_await Seconds(ChargeDelay);
  CurrentAnimator->Play("Charge");
  co_await Seconds(ChargeSeconds);

  _raysEnded = true;
  PlayColoredParticle(&ParticlePool::DiscoExplodeParticle, Host().WorldPosition(), EffectiveItemType);
  co_await engine::NextFrame();
  engine::Sound::Current().Stop(sounds.Number);
  AudioManager::Play(AudioTag::ItemSpecialDiscoExplode, PlayMode::Frame);
  co_await DoDiscoExpldoes(targets);  // explodes the targets
}

// Sends a ray to a cell. If the ray finds no suitable piece there, it ends on arrival. Otherwise, the target
// glows until all rays have ended.
engine::Routine DiscoBallItem::SendRay(Ref<Cell> target) {
  if (!target->HasItem()) co_return;
  const Ref<Item> originalItem = target->CurrentItem();
  const Ref<ParticlePlayer> ray =
      PlayColoredParticle(&ParticlePool::DiscoRayParticle, Host().WorldPosition(), EffectiveItemType);
  if (ray) engine::MoveToWorld(ray->Host(), target->GetFrozenPosition(), RaySeconds);
  co_await Seconds(RaySeconds);

  const Ref<Item> item = target->HasItem() ? target->CurrentItem() : nullptr;
  if (ray) ray->SoftStop();  // otherwise its tail would hide the piece
  if (!item || !CanAffect(*item, originalItem.Get())) co_return;
  engine::Tween trembling = OnRayReached(*target, *item);
  const Ref<ParticlePlayer> glow =
      ParticlePool::PlayParticle(&ParticlePool::DiscoRayReachedParticle, target->GetFrozenPosition());
  co_await engine::Until([this] { return _raysEnded; });
  trembling.Kill();
  if (item) item->Host().SetAngle(0);
  if (glow) glow->HardStop();
}

engine::Tween DiscoBallItem::OnRayReached(Cell& cell, Item& item) {
  engine::Node& trembling = item.Host();
  engine::Sequence tremble(item);
  tremble.Append(engine::RotateTo(trembling, 7, 0.05f)).Append(engine::RotateTo(trembling, -7, 0.1f));
  tremble.Append(engine::RotateTo(trembling, 0, 0.05f)).SetRepeats(-1);
  return tremble;
}

// Hits each targeted cube as if its group had exploded, so that the pieces next to it are hit, too.
engine::Routine DiscoBallItem::DoDiscoExpldoes(std::vector<Ref<Cell>> targets) {
  for (const Ref<Cell>& target : targets) {
    std::optional<MatchGroup> group = CurrentLevel->CurrentGrid->GetMatch(target.Get());
    if (group) group->CanGenerateSpecialItem = false;  // the cubes explode instead of merging
    Hit(target.Get(), group ? &*group : nullptr);
  }
  co_return;  // only combos wait between their explosions
}

void DiscoBallItem::AfterExplosion() {
  ScoreManager::RaiseScore(ScoreGained);
  StartRoutine(Die());
}

engine::Routine DiscoBallItem::Die() {
  co_await Seconds(0.4f);
  _fallBlocker.Release();
  _mechanicAnimation.Release();
  co_await Seconds(2.6f);
  RemoveSelf();
}

}  // namespace game
