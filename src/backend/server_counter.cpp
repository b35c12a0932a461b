#include "backend/server_counter.h"

#include "backend/inventory_record.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

// Called when another device has changed the account. If it uses this device's id, this device gets a new
// one. `changeCount`: number of changes since the last one that this device knows.
void OnOtherDeviceFound(bool hasSameId, int64_t changeCount) {
  // Invalidate the balances before the device id changes. If the game were closed after changing only the id,
  // the next comparison would mistake this device's last change for another device's.
  InvalidateSentBalances(hasSameId && changeCount == 1);
  if (hasSameId) UserIdHelper::Instance()->InitDeviceId();
}

}  // namespace

SyncState ServerCounter::Compare(std::string_view lastDeviceId, int64_t number) {
  const FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  const int64_t newChanges = number - properties.SyncId();
  if (newChanges < 0) return SyncState::ServerOutdated;
  const bool isAnyDevice = lastDeviceId == "skip";  // the server asks not to compare device ids
  const bool isThisDevice = lastDeviceId == UserIdHelper::Instance()->DeviceId;
  // This device may have made one change without receiving the response.
  const int ownChanges = isAnyDevice || properties.IsResponsePending() ? 1 : 0;
  if ((isAnyDevice || isThisDevice) && newChanges <= ownChanges) return SyncState::UpToDate;
  OnOtherDeviceFound(isThisDevice, newChanges);
  return SyncState::DeviceOutdated;
}

void ServerCounter::Adopt(int number) {
  FastPropertiesHelper& properties = *FastPropertiesHelper::Instance();
  if (number > properties.SyncId()) ConfirmSentBalances();
  properties.SetSyncId(number);
}

}  // namespace game
