#include "items/can_toss_item.h"

#include "board/level.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "items/can_box.h"
#include "items/item_resources.h"
#include "play/particle_player.h"
#include "play/score_manager.h"

namespace game {
namespace {

const engine::Register<CanTossItem> registered{"CanTossItem"};

constexpr int KnockOffSoundCount = 3;

engine::Routine ReleaseLater(engine::Hold hold) { co_await engine::Seconds(0.5f); }

}  // namespace

void CanTossItem::Describe(engine::Fields& fields) {
  TwoByTwo::Describe(fields);
  fields("Cans", Cans);
  fields("ExplodePosition", ExplodePosition);
  fields("CanTossAnimation", CanTossAnimation);
}

void CanTossItem::OnCreated() {
  for (const engine::Link<CanBox>& can : Cans) can->Id = _canCount++;
}

bool CanTossItem::BoosterHammerCanBeUsed() const { return CurrentLevel->CanBeCollected(ItemType::CanToss); }

// Knocks off one can. Returns true if it was the last one, so that the caller removes the stall.
bool CanTossItem::TryExplode(bool forceSameFrame) {
  const ExplodeReason reason = std::exchange(ToBeExplodedBy, ExplodeReason::None);
  if (_canCount == 0 || !CurrentLevel->CanBeCollected(ItemType::CanToss)) return false;
  KnockOffNextCan();
  PlayCanSound();
  DelayWin();
  if (_canCount == 0) return true;  // the caller counts the last can and adds its points

  CanTossAnimation->Play("CanTossAnimation");
  for (const engine::Link<CanBox>& can : Cans) can->PlayShakeAnimation(_canCount);
  CurrentLevel->DecreaseGoal(ItemType::CanToss);
  if (IsBooster(reason)) ScoreManager::RaiseScore(GetScore());
  return false;
}

// Knocks all cans off the stall. The blaster adds the points for one can, this function adds those for the
// others.
void CanTossItem::ExplodeByBlasterItem() {
  if (_canCount == 0) return;
  ScoreManager::RaiseScore((_canCount - 1) * GetScore());
  while (_canCount > 0) {
    KnockOffNextCan();
    CurrentLevel->DecreaseGoal(ItemType::CanToss);
  }
  PlayCanSound();
  DelayWin();
  StartExplode();
}

// Must only be called if there are cans left.
void CanTossItem::KnockOffNextCan() {
  CanBox& can = *Cans[Cans.size() - size_t(_canCount)];
  --_canCount;
  can.Remove();
  ParticlePlayer* flight =
      Resources ? Resources->PlayParticle(0, can.Host().WorldPosition(), false) : nullptr;
  if (!flight) return;
  flight->MainParticle->Frame = can.Look;
  flight->Play();
}

void CanTossItem::PlayCanSound() { PlayAudio(size_t(_playedSoundCount++ % KnockOffSoundCount)); }

void CanTossItem::DelayWin() { CurrentLevel->StartRoutine(ReleaseLater(CurrentLevel->IncreaseBlockWin())); }

void CanTossItem::PlayOnExplodeStartedAnimation() {
  if (Resources) Resources->PlayParticle(1, ExplodePosition->WorldPosition());
}

void CanTossItem::CheckIfExtraExplodeNeeded() {
  const int hitCells = std::exchange(_bombExplodeCount, 0);
  if (hitCells != 1 || _canCount == 0 || !CurrentCell()) return;
  CurrentCell()->CurrentGrid->ExplodeCell(CurrentCell());
}

}  // namespace game
