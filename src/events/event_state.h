// Storage for a player's progress in an event: integers joined by ":", starting with the event's id.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/stored_key.h"

namespace game {

// Returns the id of the event in which the current player has stored progress under this key, or 0.
int64_t StoredEventId(StoredKey key);

// The stored progress in an event.
struct EventState {
  std::vector<int64_t> Numbers;  // empty if nothing is stored or the stored text is damaged
  bool IsDamaged = false;        // the stored text has the wrong number of values
  bool BelongsTo(int64_t eventId) const { return !Numbers.empty() && Numbers.front() == eventId; }
};
// Reads the `count` stored numbers. Invalid ones become 0.
EventState ReadEventState(std::string_view key, size_t count);
// Stores the numbers and returns them as text, such as "12:2".
std::string WriteEventState(std::string_view key, const std::vector<int64_t>& numbers);

// Stops waiting for missing data after a day: call this each time the data is missing. The first call with a
// key stores the current time. Returns whether that was at least a day ago.
bool StartOrCheckDayTimeout(std::string_view key);

}  // namespace game
