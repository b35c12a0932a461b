#include "items/collector_item.h"

#include "board/fall_manager.h"
#include "board/item_description.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tap_listener.h"
#include "engine/fields.h"
#include "items/collector_items_controller.h"
#include "play/shake_animation.h"
#include "shell/log_manager.h"

namespace game {

void CollectorItem::Describe(engine::Fields& fields) {
  Item::Describe(fields);
  fields("CollectTarget", CollectTarget);
}

void CollectorItem::Configure(const ItemDescription& description) {
  const ItemProperties& properties = description.Properties;
  _capacity = std::max(properties.Capacity, 1);
  Order = properties.Order;
  MatchType = properties.MatchType;
  // The collector stays on the board in any case. Without a colour, no cubes fly to it.
  if (_capacity != properties.Capacity || !IsColor(MatchType))
    LogManager::Error(LogTags::LevelBuilder, "{0} cannot collect {1} cubes of the colour {2}.",
                      Name(GetItemType()), properties.Capacity, Name(MatchType));
}

void CollectorItem::RegisterCollector() {
  Collectors().Register(*this);
  CollectorId = CollectorItemsController::Instance()->CollectorIdCounter();
}

void CollectorItem::StartCollectingItem() {
  ++_waitingCount;
  if (_readyToLaunch || IsAvailable()) return;
  _readyToLaunch = true;
  if (auto* taps = TapListener::Instance()) _tapBlock = taps->IncreaseBlockRequests();
  Collectors().AddToQueue(CollectorId);
}

bool CollectorItem::AddCollectedCube() {
  ++_count;
  --_waitingCount;
  if (_waitingCount > 0 || _count < _capacity) return false;
  Collectors().UnRegister(*this);
  return true;
}

bool CollectorItem::CanLaunch() const {
  return !FallManager::AreThereActiveAnimations() && !FallManager::AreFallsBlocked() &&
         Collectors().NextExplodeId() == CollectorId;
}

void CollectorItem::FinishLaunch() { Collectors().RemoveNextLaunchItem(); }

void CollectorItem::ShakePanels(float strength) const {
  for (const auto& panel : CurrentLevel->CurrentLevelBuilder->ShakePanels)
    if (panel) ShakeAnimation::Shake(*panel, 0.4f, strength, strength, ShakeAnimation::Direction::XY);
}

}  // namespace game
