// What a player has reached in an event, as it is stored: whole numbers joined by ":", the event's id first.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/stored_key.h"

namespace game {

// The key under which the player who is here now has that word: "CrownRush1003".
std::string UserKey(StoredKey word);

// The event that this is about, or 0: the one that the player has begun.
int64_t BegunEvent(StoredKey word);
// The numbers, with 0 for what isn't one. None when nothing is stored; empty when it isn't that many.
std::optional<std::vector<int64_t>> ReadEventState(std::string_view key, size_t count);
// Stores them, and returns the text: "12:2".
std::string WriteEventState(std::string_view key, const std::vector<int64_t>& numbers);

// Something that is awaited didn't come again: notes under the key since when. True when that was a day ago,
// so that nobody waits any longer.
bool IsAwaitedInVain(std::string_view key);

}  // namespace game
