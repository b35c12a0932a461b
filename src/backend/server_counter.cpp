#include "backend/server_counter.h"

#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"

namespace game {

Standing ServerCounter::Judge(std::string_view lastDeviceId, int64_t number) {
  const FastPropertiesHelper& own = *FastPropertiesHelper::Instance();
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t ahead = number - own.SyncId();
  const bool isAnyDevice = lastDeviceId == "skip";
  if (ahead < 0) return Standing::Ahead;
  if (!isAnyDevice && lastDeviceId != player.DeviceId) return Standing::Outdone;
  if (ahead == 0 || (ahead == 1 && (isAnyDevice || own.IsAnswerOpen()))) return Standing::Newest;
  if (!isAnyDevice) player.InitDeviceId();
  return Standing::Outdone;
}

}  // namespace game
