#include "backend/server_counter.h"

#include "backend/inventory_record.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"

namespace game {

Standing ServerCounter::Judge(std::string_view lastDeviceId, int64_t number) {
  FastPropertiesHelper& own = *FastPropertiesHelper::Instance();
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t ahead = number - own.SyncId();
  const bool isAnyDevice = lastDeviceId == "skip", isThisOne = lastDeviceId == player.DeviceId;
  const int mostLost = isAnyDevice || own.IsAnswerOpen() ? 1 : 0;  // answers
  if (ahead < 0) return Standing::Ahead;
  if ((isAnyDevice || isThisOne) && ahead <= mostLost) {
    if (ahead > 0) SentBalancesArrived();
    return Standing::Newest;
  }
  // Only that device's change was counted: what went out from here never arrived.
  if (!isThisOne && ahead == 1) own.SetAnswerOpen(false);
  CloseSentBalances(isThisOne && ahead == 1);  // first: whoever has a new id can't tell any more
  if (isThisOne) player.InitDeviceId();
  return Standing::Outdone;
}

}  // namespace game
