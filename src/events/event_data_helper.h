// The events that the game server has announced.
#pragma once

#include <cstdint>
#include <vector>

#include "data/event_dao.h"
#include "engine/per_run.h"

namespace wire {
struct EventData;
}

namespace game {

// The stored events that the game server has announced. Owned by GeneralEventManager.
class EventDataHelper : public engine::SingleInstance<EventDataHelper> {
 public:
  // Updates the stored events from the server's list. Events that are no longer listed end now, and are kept
  // only if there is still a prize to claim or a result to show. Then starts the events that are meant for
  // this player. No other public function calls GeneralEventManager.
  void UpdateEventsFromBackend(const std::vector<wire::EventData>& events);

  // Returns the events that are meant for this player, sorted by id.
  std::vector<EventEntity> GetAllEligibleEvents() const { return _dao.FindAllEligibles(); }
  void CreateEventEntity(EventEntity event) { _dao.CreateEntity(event); }
  void RemoveEvent(int64_t id) { _dao.DeleteEntity(id); }
  // Marks the event as not meant for this player. The mark stays until the server sends a new version of the
  // event or the game is updated.
  void MarkIneligible(EventEntity event);
  void Reset() { _dao.RemoveAll(); }

  // Whether the event is meant for the current player. Depends on their level and purchases, the platform,
  // and the version of the game.
  static bool IsEligible(const wire::EventData& event);

 private:
  void Store(const wire::EventData& event, const std::optional<EventEntity>& stored);
  void EndUnlistedEvents(const std::vector<wire::EventData>& listed);
  void EndEvent(EventEntity row);
  static void NotifyManager(const EventEntity& row);

  EventDAO _dao;
};

}  // namespace game
