#include "items/fireworks_item.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "engine/fields.h"
#include "items/fireworks_rocket.h"
#include "items/item_resources.h"
#include "shell/object_pool.h"

namespace game {
namespace {

const engine::Register<FireworksItem> registered{"FireworksItem"};

constexpr int RocketCount = 3;
// Seconds between two launches, and extra time until the empty tube disappears.
constexpr float RocketDelayTime = 0.12f, ExtraTime = 0.15f;

}  // namespace

void FireworksItem::Describe(engine::Fields& fields) {
  LayeredItem::Describe(fields);
  fields("State_0", State_0);
  fields("State_1", State_1);
}

bool FireworksItem::TryExplode(bool forceSameFrame) {
  if (_isDestroyed || !LayeredItem::TryExplode(forceSameFrame)) return false;
  _isDestroyed = true;
  StartRoutine(PrepareRockets());
  return false;
}

void FireworksItem::StartTranformationToNewLayer() {
  PlayParticle(0);
  PlayAudio(0);
  State_0->SetActive(false);
  State_1->SetActive(true);
}

// Replaces the picture of the fireworks with three separate rockets, which take off one after another.
engine::Routine FireworksItem::PrepareRockets() {
  const engine::Hold animation = FallManager::IncreaseStatAnimation();
  while (IsFalling) co_await engine::NextFrame();
  const engine::Vec3 position = CurrentCell()->GetFrozenPosition();
  Resources->PlayParticle(1, position - engine::Vec3(0, 0.5f, 0));
  co_await engine::NextFrame();
  State_0->SetActive(false);
  State_1->SetActive(false);
  const engine::Template& rocketTemplate = *Resources->Animators[0];
  for (int i = 0; i < RocketCount; ++i) {
    engine::Node& rocket = ObjectPool::Current().Spawn(rocketTemplate, position);
    rocket.Get<FireworksRocket>()->Prepare(i, RocketDelayTime * float(i));
  }
  co_await engine::Seconds(RocketDelayTime * RocketCount + ExtraTime);
  CurrentLevel->DecreaseItemCountOnGrid(ItemType::Fireworks);
  StartExplode();
}

// Fireworks are a target for the rockets of other fireworks only while they are in a bubble, because this
// bubble can't pop until the fireworks have been removed.
FireworksPriority FireworksItem::GetFireworksPriority() {
  const Cell* cell = CurrentCell();
  return cell && cell->HasBubble && !_isDestroyed ? FireworksPriority::P1_Hinted : FireworksPriority::NA;
}

}  // namespace game
