// Messages about the events that the server has scheduled.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct EventData {
  int64_t id = 0;
  int32_t type = 0;                 // 1: crown rush, 3: team chest, 4: star tournament, 6: team tournament
  int64_t duration = 0;             // seconds until the event ends
  int32_t minLevel = 0;             // compared with the level that the player plays next
  int32_t maxLevel = 0;             // 0: no limit
  int32_t filter = 0;               // sum of 1: never paid, 2: has paid, 4: iOS, 8: Android; 0: nobody
  std::optional<std::string> data;  // data for this type of event, in JSON
  int32_t version = 0;              // an event with another version replaces the stored one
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

struct GetEventsResponseMessage {
  std::vector<EventData> events;  // all running events
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, events); }
};

}  // namespace wire
