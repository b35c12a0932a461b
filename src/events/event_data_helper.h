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

// Owned by the registry of events.
class EventDataHelper : public engine::SingleInstance<EventDataHelper> {
 public:
  // Puts what the server says in place of what is stored. Events that the server doesn't name any more are
  // over now; they are kept only for a prize that still waits. Then those that are meant for this player may
  // begin.
  void UpdateEventsFromBackend(const std::vector<wire::EventData>& events);

  // Those that are meant for this player, by id.
  std::vector<EventEntity> GetAllEligibleEvents() const { return _dao.FindAllEligibles(); }
  void CreateEventEntity(EventEntity event) { _dao.CreateEntity(event); }
  void RemoveEvent(int64_t id) { _dao.DeleteEntity(id); }
  // It isn't meant for the player any more, until the server changes it.
  void CloseEvent(EventEntity event);
  void Reset() { _dao.RemoveAll(); }

  // Whether the event is meant for this version of the game, this device, and this player as things stand.
  static bool IsEligible(const wire::EventData& event);

 private:
  void Store(const wire::EventData& event, bool isNew);
  void EndUnlistedEvents(const std::vector<wire::EventData>& listed);
  static void TellManager(const EventEntity& row);

  EventDAO _dao;
};

}  // namespace game
