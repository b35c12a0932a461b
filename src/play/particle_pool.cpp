#include "play/particle_pool.h"

#include "engine/fields.h"
#include "engine/node.h"
#include "engine/template.h"
#include "items/item.h"
#include "play/particle_player.h"
#include "shell/object_pool.h"

namespace game {
namespace {

const engine::Register<ParticlePool> registered{"ParticlePool"};

// Number of effects that are created in advance. If more are played at once, the pools grow.
struct PoolSize {
  const char* Name;
  ParticlePool::Effect Effect;
  int Count;
};
constexpr PoolSize sizes[] = {
    {"AnvilHitParticle", &ParticlePool::AnvilHitParticle, 1},
    {"BombExplodeParticle", &ParticlePool::BombExplodeParticle, 10},
    {"ComboCreationParticle", &ParticlePool::ComboCreationParticle, 2},
    {"ComboHintParticle", &ParticlePool::ComboHintParticle, 4},
    {"DefaultExplosion", &ParticlePool::DefaultExplosion, 10},
    {"DiscoExplodeParticle", &ParticlePool::DiscoExplodeParticle, 2},
    {"DiscoRayParticle", &ParticlePool::DiscoRayParticle, 10},
    {"DiscoRayReachedParticle", &ParticlePool::DiscoRayReachedParticle, 2},
    {"DoubleBombExplodeParticle", &ParticlePool::DoubleBombExplodeParticle, 2},
    {"RemainingMoveRayParticle", &ParticlePool::RemainingMoveRayParticle, 10},
    {"RemainingMoveReplaceParticle", &ParticlePool::RemainingMoveReplaceParticle, 10},
    {"RocketAndBombParticle", &ParticlePool::RocketAndBombParticle, 1},
    {"SolidColorExplosion", &ParticlePool::SolidColorExplosion, 50},
    {"SpecialItemCreationParticle", &ParticlePool::SpecialItemCreationParticle, 5},
    {"SpecialItemPlaceParticle", &ParticlePool::SpecialItemPlaceParticle, 0},
};

ParticlePlayer* Start(engine::Node& copy, bool playAuto) {
  auto* player = copy.Get<ParticlePlayer>();
  if (player && playAuto) player->Play();
  return player;
}

}  // namespace

void ParticlePool::Describe(engine::Fields& fields) {
  for (const PoolSize& size : sizes) fields(size.Name, this->*size.Effect);
}

void ParticlePool::OnCreated() {
  for (const PoolSize& size : sizes)
    if (const engine::Template* effect = this->*size.Effect; effect && size.Count > 0)
      ObjectPool::Current().CreatePool(*effect, size.Count);
}

ParticlePlayer* ParticlePool::PlayParticle(const engine::Template* effect, engine::Vec3 position,
                                           bool playAuto) {
  if (!Instance() || !effect) return nullptr;
  return Start(ObjectPool::Current().Spawn(*effect, position), playAuto);
}

ParticlePlayer* ParticlePool::PlayParticle(const engine::Template* effect, Item& owner, bool playAuto) {
  if (!Instance() || !effect) return nullptr;
  ParticlePlayer* player = Start(ObjectPool::Current().Spawn(*effect, {0, 0, 0}, &owner.Host()), playAuto);
  if (!player) return nullptr;
  // Ends the effect together with its piece, unless the effect has been moved to another node since.
  owner.CleanUpResources.Subscribe(*player, [player, piece = &owner.Host()] {
    if (player->Host().Parent() == piece) player->DoRecycle();
  });
  return player;
}

ParticlePlayer* ParticlePool::PlayParticle(Effect effect, engine::Vec3 position, bool playAuto) {
  return Instance() ? PlayParticle(Instance()->*effect, position, playAuto) : nullptr;
}

ParticlePlayer* ParticlePool::PlayParticle(Effect effect, Item& owner, bool playAuto) {
  return Instance() ? PlayParticle(Instance()->*effect, owner, playAuto) : nullptr;
}

}  // namespace game
