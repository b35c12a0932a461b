// Storage for a player's progress in an event: integers joined by ":", starting with the event's id.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/stored_key.h"

namespace game {

// Returns the database key for this word and the current player, such as "CrownRush1003".
std::string UserKey(StoredKey word);

// Returns the id of the event in which the current player has stored progress, or 0.
int64_t StoredEventId(StoredKey word);
// Reads the stored numbers; invalid ones become 0. Returns nothing if nothing is stored, and an empty list if
// the number of values isn't `count`.
std::optional<std::vector<int64_t>> ReadEventState(std::string_view key, size_t count);
// Stores the numbers and returns them as text, such as "12:2".
std::string WriteEventState(std::string_view key, const std::vector<int64_t>& numbers);

// Returns whether the first call with this key was at least a day ago. Use this to stop waiting for missing
// data after a day: call it each time the data is missing.
bool IsDaySinceFirstCall(std::string_view key);

}  // namespace game
