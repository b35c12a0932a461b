#include "events/prize_claim.h"

#include <utility>

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

SimpleDbPropertyDao& Properties() { return *SimpleDbPropertyDao::Instance(); }

}  // namespace

PrizeClaim::PrizeClaim(const std::string& userKey)
    : PrizeClaim(std::string(KeyPendingEventClaim) + userKey, std::string(KeyLastClaimedEvent) + userKey) {}

bool PrizeClaim::IsStored(const std::string& key, int64_t eventId) {
  return eventId != 0 && NumberOrZero<int64_t>(Properties().FindValueByKey(key)) == eventId;
}

void PrizeClaim::MarkPaid(int64_t eventId) const {
  Properties().UpdateOrCreateValueByKey(_paidKey, std::to_string(eventId));
  Properties().DeleteByKey(_pendingKey);
}

void PrizeClaim::Clear() const { Properties().DeleteByKey(_pendingKey); }

std::function<void(ClaimResult)> PrizeClaim::Start(int64_t eventId,
                                                   std::function<void(bool mayPay)> onClaimed) const {
  Properties().UpdateOrCreateValueByKey(_pendingKey, std::to_string(eventId));
  return [claim = *this, eventId, onClaimed = std::move(onClaimed),
          player = UserIdHelper::Instance()->UserId](ClaimResult result) {
    const bool hasAccountChanged = UserIdHelper::Instance()->UserId != player;
    if (hasAccountChanged || claim.IsPaid(eventId)) return onClaimed(false);
    const bool mayPay = result == ClaimResult::Granted || result == ClaimResult::MaybeGranted;
    Transaction changes(*DatabaseManager::Instance());
    onClaimed(mayPay);
    // If the request never arrived, the claim stays pending, because the server may have accepted an earlier
    // one.
    if (mayPay)
      claim.MarkPaid(eventId);
    else if (result == ClaimResult::Refused)
      claim.Clear();
    changes.Commit();
  };
}

}  // namespace game
