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
  fields.Action("AnimationPlayed", [this] { GiantPinataAnimator->Set("DIRECTION", 0); });
}

void GiantPinataItem::OnItemCreated(Level& level) {
  TwoByTwo::OnItemCreated(level);
  GiantPinataAnimator->Play("Hang", engine::Random::Visuals().Value());
}

void GiantPinataItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  _lastDirection = from;
  _isRepeatedHit = _sources.RecordAndCheckRepeat(source);
}

bool GiantPinataItem::TryExplode(bool forceSameFrame) {
  if ((_isRepeatedHit && !forceSameFrame) || AlreadyHit(forceSameFrame)) return false;
  ++_explodeNo;
  Swing();
  if (_explodeNo < HitsToBurst) {
    PlayAudio(0);
    engine::CallLater(DamageDelay, [this] { ChangeImage(); }).SetOwner(*this);
    return false;
  }
  FinalParticle->Host().SetActive(true);
  FinalParticle->PlayWithoutParent();
  return true;
}

void GiantPinataItem::RemoveAllLayers() { _explodeNo = HitsToBurst - 1; }

void GiantPinataItem::ExplodeByBlasterItem() {
  RemoveAllLayers();
  _isRepeatedHit = false;
  TwoByTwo::ExplodeByBlasterItem();
}

// Swings away from the latest hit. Only the second hit can interrupt a swing in progress.
void GiantPinataItem::Swing() {
  engine::Animator& animator = *GiantPinataAnimator;
  const bool hangsStill = animator.Get("DIRECTION") == 0;
  if (!hangsStill && !(_explodeNo == 2 && animator.Get("STATE") == 1)) return;
  const auto swing = [&](int direction, engine::Node& particle) {
    EnableAndPlay(particle);
    if (_isRepeatedHit) return;
    animator.Set("STATE", _explodeNo);
    animator.Set("DIRECTION", direction);
  };
  switch (_lastDirection) {
    case Direction::Down:
      return swing(1, *ToUpParticle);
    case Direction::Left:
      return swing(2, *ToRightParticle);
    case Direction::Up:
      return swing(3, *ToDownParticle);
    default:
      return swing(4, *ToLeftParticle);
  }
}

void GiantPinataItem::EnableAndPlay(engine::Node& particle) {
  for (engine::Node* other : {&*ToUpParticle, &*ToRightParticle, &*ToDownParticle, &*ToLeftParticle})
    other->SetActive(false);
  particle.SetActive(true);
}

void GiantPinataItem::ChangeImage() {
  const auto image = size_t(_explodeNo);
  if (Resources && image < Resources->Sprites.size()) DonkeyImage->Picture = Resources->Sprites[image];
}

}  // namespace game
