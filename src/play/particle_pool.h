// Creates particle effects from their templates and plays them on the board.
#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/per_run.h"

namespace engine {
class Template;
}

namespace game {

class Item;
class ParticlePlayer;

// Plays particle effects, and holds the templates of those that aren't in the ItemResources of a piece. One
// instance per gameplay scene. Without an instance, nothing is played and the functions return null.
//   ParticlePool::PlayParticle(&ParticlePool::BombExplodeParticle, position);
//   ParticlePool::PlayParticle(Resources->Particles[0], *this);
class ParticlePool : public engine::Component, public engine::SingleInstance<ParticlePool> {
 public:
  using Effect = const engine::Template* ParticlePool::*;

  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Plays an effect at a world position or on a piece. An effect on a piece moves with the piece and ends
  // with it. If `playAuto` is false, the effect only starts when ParticlePlayer::Play is called, so that its
  // colour can be set first.
  static ParticlePlayer* PlayParticle(const engine::Template* effect, engine::Vec3 position,
                                      bool playAuto = true);
  static ParticlePlayer* PlayParticle(const engine::Template* effect, Item& owner, bool playAuto = true);
  static ParticlePlayer* PlayParticle(Effect effect, engine::Vec3 position, bool playAuto = true);
  static ParticlePlayer* PlayParticle(Effect effect, Item& owner, bool playAuto = true);

  const engine::Template* AnvilHitParticle = nullptr;
  const engine::Template* BombExplodeParticle = nullptr;
  const engine::Template* ComboCreationParticle = nullptr;
  const engine::Template* ComboHintParticle = nullptr;
  const engine::Template* DefaultExplosion = nullptr;
  const engine::Template* DiscoExplodeParticle = nullptr;
  const engine::Template* DiscoRayParticle = nullptr;
  const engine::Template* DiscoRayReachedParticle = nullptr;
  const engine::Template* DoubleBombExplodeParticle = nullptr;
  const engine::Template* RemainingMoveRayParticle = nullptr;
  const engine::Template* RemainingMoveReplaceParticle = nullptr;
  const engine::Template* RocketAndBombParticle = nullptr;
  const engine::Template* SolidColorExplosion = nullptr;
  const engine::Template* SpecialItemCreationParticle = nullptr;
  const engine::Template* SpecialItemPlaceParticle = nullptr;
};

}  // namespace game
