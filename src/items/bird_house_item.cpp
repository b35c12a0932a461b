#include "items/bird_house_item.h"

#include <vector>

#include "board/per_level.h"
#include "engine/animator.h"
#include "items/item_resources.h"
#include "play/collect_animation.h"

namespace game {
namespace {

const engine::Register<BirdHouseItem> registered{"BirdHouseItem"};

class BirdHouses : public PerLevel<BirdHouses> {
 public:
  std::vector<engine::Ref<BirdHouseItem>> Items;
};

}  // namespace

void BirdHouseItem::OnItemCreated(Level& level) {
  ThrowingItem::OnItemCreated(level);
  BirdHouses::Instance()->Items.emplace_back(*this);
}

void BirdHouseItem::Throw() {
  CurrentAnimator->Play("BirdHouseThrowAnimation");
  PrepareThrow(*Resources->Animators[0]).StartAnimation();
}

void BirdHouseItem::ClearAllBirdHouses() {
  auto* houses = BirdHouses::Instance();
  if (!houses) return;
  for (const engine::Ref<BirdHouseItem>& house : std::exchange(houses->Items, {}))
    if (house) house->StartExplode();
}

}  // namespace game
