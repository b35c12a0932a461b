// The timed events that the server has announced.
#pragma once

#include <string>

#include "data/generic_dao.h"

namespace game {

// One event; its id is the server's.
struct EventEntity : Entity {
  int Type = 0;         // 1 crown rush, 3 team chest, 4 star tournament, 6 team tournament
  int64_t EndTime = 0;  // Unix seconds by the device's clock
  int MinLevel = 0;     // the current level from which it applies
  int MaxLevel = 0;     // and up to which; 0: no end
  int Filter = 0;       // bits: 0 players who never paid, 1 those who did, 2 iOS, 3 Android
  int Version = 0;
  int Eligible = 0;  // 1 when it applies to this player
  std::string Data;  // the event's settings as JSON
};

// The table "Events". Owned by the registry of events.
class EventDAO : public GenericDao<EventEntity> {
 public:
  EventDAO();

  // Those that apply to this player, by id.
  std::vector<EventEntity> FindAllEligibles() const { return Find("where eligible = 1 order by id"); }
  // The others are judged anew when the server lists them again.
  void ForgetIneligibles() { Rows().Delete("where eligible != 1"); }
};

}  // namespace game
