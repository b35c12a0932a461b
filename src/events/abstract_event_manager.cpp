#include "events/abstract_event_manager.h"

#include <algorithm>

#include "engine/clock.h"
#include "events/notifications.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"

namespace game {

int64_t AbstractEventManager::Duration() const {
  return std::max<int64_t>(0, _event.EndTime - engine::Clock::Current().UtcSeconds());
}

std::span<const EventReminder> AbstractEventManager::Reminders() const { return {}; }

void AbstractEventManager::UpdateMapIcons() {
  const MapManager* map = MapManager::Instance();
  if (map && map->IsMapReady()) map->NewMapContent->PrepareMapDisplays();
}

}  // namespace game
