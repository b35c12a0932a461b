// Converts the player's balances to the format of the game server, merges them with the server's, and records
// which balances the server has received.
#pragma once

#include <optional>

#include "data/reward.h"
#include "wire/progress_messages.h"

namespace game {

// Returns the current balances of this device, with the remaining seconds of unlimited lives.
wire::InventoryMetaData LocalBalances();
// Returns the balances to send to the server. `unlimitedLife` is 0 if the server already has the current
// value, and -1 if the server doesn't know yet that the unlimited lives have run out.
wire::InventoryMetaData CreateInventoryMetaData();

// Whether all amounts are equal. Ignores times.
bool IsSame(const wire::InventoryMetaData& a, const wire::InventoryMetaData& b);

// Subtracts purchased goods from balances that include them.
wire::InventoryMetaData SubtractPurchases(wire::InventoryMetaData balances, const Rewards& goods);

// Result of merging the balances of the server and this device.
struct MergedBalances {
  wire::InventoryMetaData Balances;
  bool ShouldBeSent = false;  // true if the server doesn't have these balances yet
};
// Adds this device's changes since `confirmed` to the server's balances. No balance falls below 0. If
// `confirmed` is unknown, each balance becomes the server's or this device's amount, whichever is larger.
MergedBalances MergeBalances(const wire::SyncFullResponseMessage& server,
                             const wire::InventoryMetaData& local,
                             const std::optional<wire::InventoryMetaData>& confirmed);

// Returns the balances on which the server and this device last agreed, or none if unknown. If the server may
// have received newer balances from this device, returns the smaller of the old and new amounts of each item,
// so that MergeBalances errs in the player's favour.
std::optional<wire::InventoryMetaData> ConfirmedBalances(const wire::InventoryMetaData& server);
void StoreConfirmedBalances(const wire::InventoryMetaData& balances);
// Records balances that are about to be sent.
void StoreSentBalances(const wire::InventoryMetaData& balances);
// Called when the server's change counter shows that the sent balances have arrived, although the response
// was lost.
void ConfirmSentBalances();
// Whether the server has exactly the balances that were sent last.
bool MatchesSentBalances(const wire::InventoryMetaData& server);
// Called when another device has changed the account. Deletes the record of the sent balances if the server
// can't have accepted them. `mayBeRepeated`: whether the network may have delivered the last request twice.
// The server may then have accepted the first copy and rejected the second.
void InvalidateSentBalances(bool mayBeRepeated);

}  // namespace game
