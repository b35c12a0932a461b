#include "play/particle_player.h"

#include <algorithm>

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "shell/object_pool.h"
#include "shell/slow_check_time.h"

namespace game {
namespace {

const engine::Register<ParticlePlayer> registered{"ParticlePlayer"};

// Returns the colour's entry in the list or, if there is none, the last entry.
template <class T>
const T* Choose(const std::vector<T>& list, MatchType color) {
  const size_t index = IsColor(color) ? size_t(engine::Index(color)) : size_t(MatchTypeCount);
  return list.empty() ? nullptr : &list[std::min(index, list.size() - 1)];
}

}  // namespace

void ParticlePlayer::Describe(engine::Fields& fields) {
  fields("MainParticle", MainParticle);
  fields("Colors", Colors);
  fields("Frames", Frames);
}

void ParticlePlayer::OnCreated() {
  if (!MainParticle) MainParticle = Host().Get<engine::Effect>();
  _color = MainParticle->Color;
  _count = MainParticle->Count;
  _frame = MainParticle->Frame;
  _sorting = Sorting::Of(Host());
}

void ParticlePlayer::OnFrame() {
  if (Acting && !SlowCheckTime::ShouldPass() && !MainParticle->IsPlaying()) DoRecycle();
}

// Restores the template's values when the effect returns to its pool.
void ParticlePlayer::OnDisabled() {
  Acting = false;
  engine::Effect* effect = MainParticle.Get();
  if (!effect) return;
  effect->Color = _color;
  effect->Count = _count;
  effect->Frame = _frame;
  _sorting.ApplyTo(Host());
}

void ParticlePlayer::Play() {
  Acting = true;
  MainParticle->Play();
}

void ParticlePlayer::SoftStop() {
  if (Acting) MainParticle->Stop();
}

void ParticlePlayer::HardStop() {
  if (Acting) DoRecycle();
}

void ParticlePlayer::DoRecycle() { ObjectPool::Current().Recycle(Host()); }

void ParticlePlayer::PlayWithoutParent() {
  Host().SetParent(&ObjectPool::Current().Host());
  Play();
}

void ParticlePlayer::SetColor(MatchType color) {
  if (const engine::Color* chosen = Choose(Colors, color)) MainParticle->Color = *chosen;
  if (const int* chosen = Choose(Frames, color)) MainParticle->Frame = *chosen;
}

void ParticlePlayer::Sort(Sorting sorting) { sorting.ApplyTo(Host()); }

void ParticlePlayer::SetParticleCount(float multiplier) { MainParticle->Count = _count * multiplier; }

void ParticlePlayer::HidePart(std::string_view part) { MainParticle->HidePart(part); }

}  // namespace game
