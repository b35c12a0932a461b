#include "items/giant_pinata_item.h"

#include <algorithm>

#include "engine/animator.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "items/item_resources.h"
#include "play/particle_player.h"

namespace game {
namespace {

const engine::Register<GiantPinataItem> registered{"GiantPinataItem"};

// Time from a hit until the damage is visible, in seconds.
constexpr float DamageDelay = 0.1f;

// Values of the animator's parameter "DIRECTION".
constexpr int HangsStill = 0, SwingsUp = 1, SwingsRight = 2, SwingsDown = 3, SwingsLeft = 4;

}  // namespace

void GiantPinataItem::Describe(engine::Fields& fields) {
  TwoByTwo::Describe(fields);
  fields("GiantPinataAnimator", GiantPinataAnimator);
  fields("DonkeyImage", DonkeyImage);
  fields("ToUpParticle", ToUpParticle);
  fields("ToRightParticle", ToRightParticle);
  fields("ToDownParticle", ToDownParticle);
  fields("ToLeftParticle", ToLeftParticle);
  fields("FinalParticle", FinalParticle);
  fields.Action("AnimationPlayed", [this] { GiantPinataAnimator->Set("DIRECTION", HangsStill); });
}

void GiantPinataItem::OnItemCreated(Level& level) {
  TwoByTwo::OnItemCreated(level);
  GiantPinataAnimator->Play("Hang", engine::Random::Visuals().Value());
}

void GiantPinataItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  _lastDirection = from;
  _isRepeatedHit = _sources.RecordAndCheckRepeat(source);
}

// Returns true if the piñata bursts.
bool GiantPinataItem::TryExplode(bool forceSameFrame) {
  // An explosion that reaches several of the piñata's cells counts as one hit.
  const bool isSameExplosion = _isRepeatedHit && !forceSameFrame;
  if (isSameExplosion || AlreadyHit(forceSameFrame)) return false;
  ++_hitCount;
  Swing();
  if (_hitCount < HitsToBurst) {
    PlayAudio(0);
    engine::CallLater(*this, DamageDelay, [this] { ChangeImage(); });
    return false;
  }
  FinalParticle->Host().SetActive(true);
  FinalParticle->PlayWithoutParent();
  return true;
}

void GiantPinataItem::RemoveAllLayers() { _hitCount = HitsToBurst - 1; }

void GiantPinataItem::ExplodeByBlasterItem() {
  RemoveAllLayers();
  _isRepeatedHit = false;
  TwoByTwo::ExplodeByBlasterItem();
}

// Swings away from the latest hit. Only the second hit can interrupt a swing in progress.
void GiantPinataItem::Swing() {
  engine::Animator& animator = *GiantPinataAnimator;
  const bool isSwinging = animator.Get("DIRECTION") != HangsStill;
  // "STATE" is the number of the hit that started the latest swing.
  const bool isSecondHitDuringFirstSwing = _hitCount == 2 && animator.Get("STATE") == 1;
  if (isSwinging && !isSecondHitDuringFirstSwing) return;
  const auto swing = [&](int direction, engine::Node& particle) {
    EnableAndPlay(particle);
    if (_isRepeatedHit) return;
    animator.Set("STATE", _hitCount);
    animator.Set("DIRECTION", direction);
  };
  switch (_lastDirection) {
    case Direction::Down:
      return swing(SwingsUp, *ToUpParticle);
    case Direction::Left:
      return swing(SwingsRight, *ToRightParticle);
    case Direction::Up:
      return swing(SwingsDown, *ToDownParticle);
    default:
      return swing(SwingsLeft, *ToLeftParticle);
  }
}

void GiantPinataItem::EnableAndPlay(engine::Node& particle) {
  for (engine::Node* other : {&*ToUpParticle, &*ToRightParticle, &*ToDownParticle, &*ToLeftParticle})
    other->SetActive(false);
  particle.SetActive(true);
}

void GiantPinataItem::ChangeImage() {
  const auto image = size_t(_hitCount);
  if (Resources && image < Resources->Sprites.size()) DonkeyImage->Picture = Resources->Sprites[image];
}

}  // namespace game
