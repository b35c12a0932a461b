#include "items/collector_items_controller.h"

#include <algorithm>

#include "items/collector_item.h"

namespace game {

CollectorItems::List* CollectorItems::ListOf(MatchType color) {
  return IsColor(color) ? &_items[size_t(engine::Index(color))] : nullptr;
}

void CollectorItems::Register(CollectorItem& item) {
  List* list = ListOf(item.MatchType);
  if (!list) return;
  const auto later = std::find_if(list->begin(), list->end(),
                                  [&](const auto& other) { return other && other->Order > item.Order; });
  list->insert(later, item);
}

void CollectorItems::UnRegister(CollectorItem& item) {
  if (List* list = ListOf(item.MatchType)) std::erase(*list, engine::Ref<CollectorItem>(item));
}

bool CollectorItems::CanBeCollected(MatchType color) const {
  return IsColor(color) && !_items[size_t(engine::Index(color))].empty();
}

// Drops the first collector from the list if it needs no more cubes. The next one then takes its place. The
// last collector also takes surplus cubes, until no more cubes are flying to it.
CollectorItem* CollectorItems::GetActiveItem(MatchType color) {
  List* list = ListOf(color);
  if (!list || list->empty()) return nullptr;
  if (list->size() > 1 && !list->front()->IsAvailable()) list->erase(list->begin());
  return list->front().Get();
}

void CollectorItems::AddToQueue(int collectorId) {
  if (std::find(_launchQueue.begin(), _launchQueue.end(), collectorId) == _launchQueue.end())
    _launchQueue.push_back(collectorId);
}

void CollectorItems::RemoveNextLaunchItem() {
  if (!_launchQueue.empty()) _launchQueue.pop_front();
}

bool CollectorItemsController::HasPendingLaunches() {
  const CollectorItemsController* controller = Instance();
  return controller &&
         controller->_blasters.WaitingToLaunchCount() + controller->_walls.WaitingToLaunchCount() > 0;
}

bool CollectorItemsController::CanBeCollected(MatchType color) const {
  return _blasters.CanBeCollected(color) || _walls.CanBeCollected(color);
}

}  // namespace game
