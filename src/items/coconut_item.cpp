#include "items/coconut_item.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "items/special_item.h"

namespace game {
namespace {

const engine::Register<CoconutItem> registered{"CoconutItem"};

// Numbers of the clips "CoconutHitAnimation1" to "CoconutHitAnimation6". Hits by the anvil and by vertical
// rockets play the last one, all other hits play one of the first five at random.
constexpr int SideAnimations = 5, VerticalAnimation = 6;

}  // namespace

void CoconutItem::Describe(engine::Fields& fields) {
  TransformingItem::Describe(fields);
  fields("PositionFixer", PositionFixer);
}

// Called before the hit. Chooses how and when the coconut will crack.
void CoconutItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  const bool fromAbove = from == Direction::Up;
  _delayTime = 0;
  if (!source) {  // the anvil hits from above, the boxing glove from the left
    _playVerticalDropAnimation = fromAbove;
    if (fromAbove) _delayTime = 0.15f;
    if (from == Direction::Left) _delayTime = 0.17f;
    return;
  }
  const ItemType type = source->GetItemType();
  _playVerticalDropAnimation = type == ItemType::Rocket && (fromAbove || from == Direction::Down);
  if (type == ItemType::Rocket || type == ItemType::Bomb) _delayTime = 0.08f;
  if (type == ItemType::DoubleDiscoBall) _delayTime = 0.17f;
}

// Cracks the coconut.
void CoconutItem::StartTranformationToNewLayer() {
  PlayParticle(0);
  PlayAudio(0);
  const int animation =
      _playVerticalDropAnimation ? VerticalAnimation : engine::Random::Visuals().Range(1, SideAnimations + 1);
  const auto crack = [this, clip = engine::Format("CoconutHitAnimation{0}", animation)] {
    PlayTransformation(clip);
  };
  if (_delayTime > 0)
    engine::CallLater(*this, _delayTime, crack);
  else
    crack();
}

void CoconutItem::PlayWrongMove() { TransformingItem::PlayWrongMove(*PositionFixer); }

}  // namespace game
