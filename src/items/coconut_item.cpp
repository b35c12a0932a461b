#include "items/coconut_item.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "items/special_item.h"

namespace game {
namespace {

const engine::Register<CoconutItem> registered{"CoconutItem"};

// Number of clips from which the animation of an ordinary hit is chosen at random. Hits by the anvil and by
// vertical rockets play the clip after these, "CoconutHitAnimation6".
constexpr int SideAnimations = 5;

}  // namespace

void CoconutItem::Describe(engine::Fields& fields) {
  TransformingItem::Describe(fields);
  fields("PositionFixer", PositionFixer);
}

void CoconutItem::InformToBeExplodedBySpecialItem(SpecialItem* source, Direction from) {
  const bool fromAbove = from == Direction::Up;
  _delayTime = 0;
  _playVerticalDropAnimation = false;
  if (!source) {  // the anvil hits from above, the boxing glove from the left
    _playVerticalDropAnimation = fromAbove;
    _delayTime = fromAbove ? 0.15f : from == Direction::Left ? 0.17f : 0;
    return;
  }
  switch (source->GetItemType()) {
    case ItemType::DoubleDiscoBall:
      _delayTime = 0.17f;
      break;
    case ItemType::Rocket:
      _playVerticalDropAnimation = fromAbove || from == Direction::Down;
      [[fallthrough]];
    case ItemType::Bomb:
      _delayTime = 0.08f;
      break;
    default:
      break;
  }
}

void CoconutItem::StartTranformationToNewLayer() {
  PlayParticle(0);
  PlayAudio(0);
  const int animation =
      _playVerticalDropAnimation ? SideAnimations : engine::Random::Visuals().Range(0, SideAnimations);
  const auto crack = [this, clip = engine::Format("CoconutHitAnimation{0}", animation + 1)] {
    PlayTransformation(clip);
  };
  if (_delayTime > 0)
    engine::CallLater(_delayTime, crack).SetOwner(*this);
  else
    crack();
}

void CoconutItem::PlayWrongMove() { TransformingItem::PlayWrongMove(*PositionFixer); }

}  // namespace game
