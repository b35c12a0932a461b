#include "backend/server_counter.h"

#include "backend/inventory_record.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"

namespace game {

Standing ServerCounter::Judge(std::string_view lastDeviceId, int64_t number) {
  const FastPropertiesHelper& own = *FastPropertiesHelper::Instance();
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t ahead = number - own.SyncId();
  const bool isAnyDevice = lastDeviceId == "skip", isThisOne = lastDeviceId == player.DeviceId;
  const int mostLost = isAnyDevice || own.IsAnswerOpen() ? 1 : 0;  // responses
  if (ahead < 0) return Standing::Ahead;
  if ((isAnyDevice || isThisOne) && ahead <= mostLost) return Standing::Newest;
  // Has to come before the new id, with which a request that was delivered twice can't be recognised.
  CloseSentBalances(isThisOne && ahead == 1);
  if (isThisOne) player.InitDeviceId();
  return Standing::Outdone;
}

void ServerCounter::CatchUp(int number) {
  FastPropertiesHelper& own = *FastPropertiesHelper::Instance();
  if (number > own.SyncId()) SentBalancesArrived();
  own.SetSyncId(number);
}

}  // namespace game
