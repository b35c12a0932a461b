// The balances as they travel to the game server and back.
#pragma once

#include <optional>

#include "wire/progress_messages.h"

namespace game {

// Those of this device now. Unlimited lives stand in it only when the server doesn't have them: the seconds
// that are left, or -1.
wire::InventoryMetaData CreateInventoryMetaData();

// Whether all amounts are the same; times don't count.
bool IsSame(const wire::InventoryMetaData& a, const wire::InventoryMetaData& b);

// What has been gained and spent between the two.
wire::InventoryMetaData Difference(const wire::InventoryMetaData& now, const wire::InventoryMetaData& before);

// Adds the amounts of such a difference. None falls below 0, and there are never more lives than the player
// can have.
void MergeInto(wire::InventoryMetaData& inventory, const wire::InventoryMetaData& delta);

// What game server and device last agreed on; none when that isn't known. What differs from it was gained and
// spent here. While an answer is open, the server may have what was sent last: then the smaller amount
// counts, so that nobody pays twice.
std::optional<wire::InventoryMetaData> AgreedBalances();
void KeepAgreedBalances(const wire::InventoryMetaData& balances);
// These go out now.
void KeepSentBalances(const wire::InventoryMetaData& balances);

}  // namespace game
