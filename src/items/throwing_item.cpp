#include "items/throwing_item.h"

#include <map>

#include "board/level.h"
#include "board/per_level.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "play/collect_animation.h"
#include "play/score_manager.h"
#include "shell/object_pool.h"

namespace game {
namespace {

class ThrownItems : public PerLevel<ThrownItems> {
 public:
  struct Counts {
    int ThrownCount = 0;
    int IncomingFireworksRockets = 0;
  };
  std::map<ItemType, Counts> CountsByType;  // by type of the thrown pieces
};

ThrownItems::Counts& GetCounts(ItemType type) { return ThrownItems::Instance()->CountsByType[type]; }

}  // namespace

void ThrowingItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
}

int& ThrowingItem::IncomingFireworksRocketCount() {
  return GetCounts(GetThrownType()).IncomingFireworksRockets;
}

int ThrowingItem::GetLayerCount() const {
  const Goal* goal = CurrentLevel->GetGoalFromItemType(GetThrownType());
  return goal ? goal->TotalCount - GetCounts(GetThrownType()).ThrownCount : 0;
}

bool ThrowingItem::TryExplode(bool forceSameFrame) {
  if (AlreadyHit(forceSameFrame) || !CurrentLevel->CanBeCollected(GetThrownType())) return false;
  StartCollect();
  if (CanRaiseScore()) ScoreManager::RaiseScore(GetScore());
  return false;
}

void ThrowingItem::StartCollect() {
  ++GetCounts(GetThrownType()).ThrownCount;
  StopOtherAnimations();
  Throw();
}

CollectAnimation& ThrowingItem::PrepareThrow(const engine::Template& flight) {
  auto& thrown = *ObjectPool::Current().Spawn(flight, Host().WorldPosition()).Get<CollectAnimation>();
  thrown.Prepare(*CurrentLevel, GetThrownType(), game::GetSorting(DefinedSorting::Collecting), {},
                 CurrentCell());
  thrown.Host().SetScale(0);
  return thrown;
}

}  // namespace game
