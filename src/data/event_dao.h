// Timed events announced by the server.
#pragma once

#include <string>

#include "data/generic_dao.h"

namespace game {

// A timed event, such as a tournament. Its id comes from the server.
struct EventEntity : Entity {
  int Type = 0;         // 1 crown rush, 3 team chest, 4 star tournament, 6 team tournament
  int64_t EndTime = 0;  // Unix time in seconds, by the device's clock
  int MinLevel = 0;     // lowest current level of players who can take part
  int MaxLevel = 0;     // highest current level; 0: no limit
  int Filter = 0;       // bit 0: has never paid, 1: has paid, 2: iOS, 3: Android
  int Version = 0;
  int Eligible = 0;  // 1 if this player can take part
  std::string Data;  // the event's settings as JSON
};

// The table "Events". Owned by EventDataHelper.
class EventDAO : public GenericDao<EventEntity> {
 public:
  EventDAO();

  // Returns the events in which this player can take part, ordered by id.
  std::vector<EventEntity> FindAllEligibles() const { return Find("where eligible = 1 order by id"); }
  // Deletes the events in which this player can't take part. When the server next sends them, they are
  // checked again.
  void DeleteIneligibles() { Rows().Delete("where eligible != 1"); }
};

}  // namespace game
