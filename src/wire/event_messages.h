// The events that the server has planned.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct EventData {
  int64_t id = 0;
  int32_t type = 0;                 // 1: crown rush, 3: team chest, 4: star tournament, 6: team tournament
  int64_t duration = 0;             // seconds until it ends
  int32_t minLevel = 0;             // of the level that the player plays next
  int32_t maxLevel = 0;             // 0: no limit
  int32_t filter = 0;               // bits: 1 who never paid, 2 who paid, 4 on iOS, 8 on Android; 0: nobody
  std::optional<std::string> data;  // what only this type needs, in JSON
  int32_t version = 0;              // a row with another version replaces the stored one
  int32_t minClientVersion = 0;
  int32_t maxClientVersion = 0;  // 0: no limit
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, type);
    field.Required(3, duration);
    field.Required(4, minLevel);
    field.Required(5, maxLevel);
    field.Required(6, filter);
    field.Required(7, data);
    field.Required(8, version);
    field.Optional(9, minClientVersion);
    field.Optional(10, maxClientVersion);
  }
};

// GET_EVENTS_RESPONSE
struct GetEventsResponseMessage {
  std::vector<EventData> events;  // all that are on or planned
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, events); }
};

}  // namespace wire
