#include "items/double_bomb_item.h"

#include "board/level.h"
#include "board/level_builder.h"
#include "play/particle_pool.h"
#include "play/shake_animation.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Ref;

namespace {

const engine::Register<DoubleBombItem> registered{"DoubleBombItem"};

// The combo swells, trembles and explodes. The pieces fall when the panels have stopped shaking.
constexpr float SwellSeconds = 1.5f;
constexpr float TrembleSeconds = 0.7f, TrembleStrength = 0.06f;
constexpr float PanelShakeSeconds = 0.4f, PanelShakeStrength = 0.2f;
constexpr float FallDelay = 0.41f;

}  // namespace

void DoubleBombItem::OnExplodeSelf() {
  ParticlePool::PlayParticle(&ParticlePool::ComboCreationParticle, Host().WorldPosition());
}

void DoubleBombItem::PlayExplodeParticle() {
  ParticlePool::PlayParticle(&ParticlePool::DoubleBombExplodeParticle, Host().WorldPosition());
}

engine::Routine DoubleBombItem::ExplodeCells() {
  using enum ShakeAnimation::Direction;
  AudioManager::Play(AudioTag::ComboBombBomb, PlayMode::Frame);
  const CellList cells = GetNeigbours(3);
  co_await engine::Seconds(SwellSeconds);
  co_await ShakeAnimation::WaitFor(
      ShakeAnimation::Shake(*RelativeContainer, TrembleSeconds, TrembleStrength, TrembleStrength, XY));

  PlayExplodeParticle();
  std::vector<Ref<ShakeAnimation>> shakes;
  for (const engine::Link<engine::Node>& panel : CurrentLevel->CurrentLevelBuilder->ShakePanels)
    if (panel)
      shakes.push_back(
          ShakeAnimation::Shake(*panel, PanelShakeSeconds, PanelShakeStrength, PanelShakeStrength, XY));
  const std::vector<engine::Hold> fallBlockers = Blast(cells);
  RelativeContainer->SetActive(false);
  co_await engine::Seconds(FallDelay);
  for (const Ref<ShakeAnimation>& shake : shakes) co_await ShakeAnimation::WaitFor(shake);
  AcceptFallsInGroup();
}

}  // namespace game
