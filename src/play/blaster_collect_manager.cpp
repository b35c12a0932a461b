#include "play/blaster_collect_manager.h"

#include "play/blaster_collect_animation.h"
#include "play/collect_data.h"

namespace game {

static const engine::Register<BlasterCollectManager> registered{"BlasterCollectManager"};

void BlasterCollectManager::Register(BlasterCollectAnimation& animation, int collectorId) {
  const size_t id = size_t(std::max(collectorId, 0));
  if (_collects.size() <= id) _collects.resize(id + 1);
  _collects[id].emplace_back(animation);
  _dirty = true;
}

void BlasterCollectManager::OnLateFrame() {
  if (!std::exchange(_dirty, false)) return;
  for (Flights& flights : _collects) {
    InsertDelays(flights);
    flights.clear();
  }
}

void BlasterCollectManager::InsertDelays(const Flights& flights) {
  CollectData data;
  for (const auto& flight : flights)
    if (flight && flight->ReferencedCell) data.Add(*flight->ReferencedCell);
  for (size_t i = 0; i < flights.size(); ++i) {
    if (!flights[i]) continue;
    BlasterCollectAnimation& flight = *flights[i];
    BlasterCollectAnimation::QueuePosition queuePosition{.OrderNo = int(i),
                                                         .TotalCount = int(flights.size())};
    if (const Cell* cell = flight.ReferencedCell.Get()) {
      queuePosition.XDelay = data.ColumnsFromSide(*cell, data.StartFromLeft(flight.TargetPosition));
      queuePosition.YDelay = cell->Y - data.MinY();
    }
    flight.PlayAnimation(queuePosition);
  }
}

}  // namespace game
