#include "play/blaster_collect_manager.h"

#include "play/blaster_collect_animation.h"
#include "play/collect_data.h"

namespace game {

static const engine::Register<BlasterCollectManager> registered{"BlasterCollectManager"};

void BlasterCollectManager::Register(BlasterCollectAnimation& animation, int collectorId) {
  const size_t id = size_t(std::max(collectorId, 0));
  if (_newFlights.size() <= id) _newFlights.resize(id + 1);
  _newFlights[id].emplace_back(animation);
  _hasNewFlights = true;
}

void BlasterCollectManager::OnLateFrame() {
  if (!_hasNewFlights) return;
  _hasNewFlights = false;
  for (Flights& flights : _newFlights) {
    StartFlights(flights);
    flights.clear();
  }
}

// Starts the flights to one collector. The order in which the cubes take off depends on their cells.
void BlasterCollectManager::StartFlights(const Flights& flights) {
  CollectData cells;
  for (const auto& flight : flights)
    if (flight && flight->ReferencedCell) cells.Add(*flight->ReferencedCell);
  for (size_t i = 0; i < flights.size(); ++i) {
    if (!flights[i]) continue;
    BlasterCollectAnimation& flight = *flights[i];
    BlasterCollectAnimation::QueuePosition queuePosition{.OrderNo = int(i),
                                                         .TotalCount = int(flights.size())};
    if (const Cell* cell = flight.ReferencedCell.Get()) {
      queuePosition.XDelay = cells.ColumnsFromSide(*cell, cells.StartFromLeft(flight.TargetPosition));
      queuePosition.YDelay = cell->Y - cells.MinY();
    }
    flight.PlayAnimation(queuePosition);
  }
}

}  // namespace game
