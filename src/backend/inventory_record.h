// The balances as they travel to the game server and back.
#pragma once

#include <optional>

#include "data/reward.h"
#include "wire/progress_messages.h"

namespace game {

// Those of this device now, with the seconds that are left of unlimited lives.
wire::InventoryMetaData BalancesHere();
// The same as the server is told of them: unlimited lives only when it doesn't have them, -1 once they are
// over.
wire::InventoryMetaData CreateInventoryMetaData();

// Whether all amounts are the same; times don't count.
bool IsSame(const wire::InventoryMetaData& a, const wire::InventoryMetaData& b);

// The balances of somebody who hasn't bought these goods, which are among them.
wire::InventoryMetaData WithoutPaid(wire::InventoryMetaData balances, const Rewards& goods);

// What holds once server and device have exchanged their balances.
struct AddedUp {
  wire::InventoryMetaData Balances;
  bool HasToBeTold = false;  // the server doesn't have them
};
// On top of what the server has, and of what it adds itself, comes all that was gained and spent here since
// both agreed on those balances. None falls below 0. Where nobody knows what they agreed on, the larger
// amount holds.
AddedUp AddUp(const wire::SyncFullResponseMessage& server, const wire::InventoryMetaData& here,
              const std::optional<wire::InventoryMetaData>& agreed);

// What game server and device last agreed on; none when that isn't known. What differs from it was gained and
// spent here. The server may have got something that was sent since, and not answered: unless it has just
// what was agreed on, the smallest amount counts, so that nobody pays twice.
std::optional<wire::InventoryMetaData> AgreedBalances(const wire::InventoryMetaData& server);
void KeepAgreedBalances(const wire::InventoryMetaData& balances);
// These go out now.
void KeepSentBalances(const wire::InventoryMetaData& balances);
// The server's counter has confirmed them, though no answer came.
void SentBalancesArrived();
// Whether the server has just those that went out last.
bool IsLastSent(const wire::InventoryMetaData& server);
// Another device has gone on: the server takes none from here until both have agreed again. Where somebody on
// the way may have repeated a request, it may have taken what it refused.
void CloseSentBalances(bool mayBeRepeated);

}  // namespace game
