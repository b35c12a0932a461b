#include "backend/server_counter.h"

#include "backend/inventory_record.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"

namespace game {

SyncState ServerCounter::Compare(std::string_view lastDeviceId, int64_t number) {
  const FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t difference = number - properties.SyncId();
  const bool isAnyDevice = lastDeviceId == "skip", isThisDevice = lastDeviceId == player.DeviceId;
  const int maxLostResponses = isAnyDevice || properties.IsResponsePending() ? 1 : 0;
  if (difference < 0) return SyncState::ServerOutdated;
  if ((isAnyDevice || isThisDevice) && difference <= maxLostResponses) return SyncState::UpToDate;
  // Invalidate the balances before the device id changes. If the game were closed after changing only the id,
  // the next comparison would mistake this device's last change for another device's.
  InvalidateSentBalances(isThisDevice && difference == 1);
  if (isThisDevice) player.InitDeviceId();
  return SyncState::Outdated;
}

void ServerCounter::Adopt(int number) {
  FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  if (number > properties.SyncId()) ConfirmSentBalances();
  properties.SetSyncId(number);
}

}  // namespace game
