#include "events/prize_claim.h"

#include <utility>

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

SimpleDbPropertyDao& Notes() { return *SimpleDbPropertyDao::Instance(); }

}  // namespace

PrizeClaim::PrizeClaim(const std::string& userKey)
    : PrizeClaim(std::string(KeyEventClaim) + userKey, std::string(KeyEventClaimed) + userKey) {}

bool PrizeClaim::IsNoted(const std::string& key, int64_t eventId) {
  return eventId != 0 && StoredNumber<int64_t>(Notes().FindValueByKey(key)) == eventId;
}

void PrizeClaim::Take(int64_t eventId) const {
  Notes().UpdateOrCreateValueByKey(_takenKey, std::to_string(eventId));
  Notes().DeleteByKey(_askedKey);
}

void PrizeClaim::Forget() const { Notes().DeleteByKey(_askedKey); }

// If the server refuses the claim, the stored claim is deleted. If the server then says that the prize is
// gone, IsTaken believes it, and the player isn't offered the prize again.
std::function<void(bool, bool)> PrizeClaim::Ask(int64_t eventId, std::function<void(bool)> pay) const {
  Notes().UpdateOrCreateValueByKey(_askedKey, std::to_string(eventId));
  return [claim = *this, eventId, pay = std::move(pay), player = UserIdHelper::Instance()->UserId](
             bool success, bool isAnswered) {
    if (UserIdHelper::Instance()->UserId != player || claim.IsPaid(eventId)) return pay(false);
    Transaction changes(*DatabaseManager::Instance());
    pay(success);
    if (success)
      claim.Take(eventId);
    else if (isAnswered)
      claim.Forget();
    changes.Commit();
  };
}

}  // namespace game
