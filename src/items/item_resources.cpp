#include "items/item_resources.h"

#include "engine/fields.h"
#include "engine/picture.h"
#include "engine/template.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "ui/audio_manager.h"

namespace game {

static const engine::Register<ItemResources> registered{"ItemResources"};

ItemResources::ItemResources() = default;
ItemResources::~ItemResources() = default;

void ItemResources::Describe(engine::Fields& fields) {
  fields("Prefab", Prefab);
  fields("Particles", Particles);
  fields("Animators", Animators);
  fields("AudioClips", AudioClips);
  fields("Sprites", Sprites);
}

// Loads the sounds while the level is created. Otherwise, the frame in which a piece is first hit would take
// longer.
void ItemResources::OnCreated() {
  for (const AudioProps& sound : AudioClips)
    if (sound.AudioClip) engine::Sound::Current().Load(*sound.AudioClip);
}

void ItemResources::PlayAudio(size_t index) const {
  if (index < AudioClips.size()) AudioManager::PlayAudioProps(AudioClips[index], PlayMode::Frame);
}

ParticlePlayer* ItemResources::PlayParticle(size_t index, engine::Vec3 position, bool playAuto) const {
  return index < Particles.size() ? ParticlePool::PlayParticle(Particles[index], position, playAuto)
                                  : nullptr;
}

void ItemResources::PlayParticle(size_t index, engine::Vec3 position, MatchType color) const {
  ParticlePlayer* player = PlayParticle(index, position, false);
  if (!player) return;
  player->SetColor(color);
  player->Play();
}

}  // namespace game
