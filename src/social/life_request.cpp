#include "social/life_request.h"

#include <algorithm>

#include "shell/log_manager.h"
#include "social/comic_json.h"

namespace game {

LifeRequest::LifeRequest(const engine::Value& map)
    : FromId(ComicJson::GetId("id", map)),
      Nick(ComicJson::GetString("from", map)),
      MsgId(ComicJson::GetString("msgId", map)),
      NextTime(ComicJson::GetLong("nextTime", map)),
      ServerTime(ComicJson::GetLong("serverTime", map)) {
  for (size_t i = 0; i < Helpers.size(); ++i)
    Helpers[i] = ComicJson::GetLong("rep" + std::to_string(i + 1), map);
  HelpsCount = int(std::count_if(Helpers.begin(), Helpers.end(), [](int64_t id) { return id > 0; }));
}

// Returns the time from the message's id, which has the format "milliseconds_number". Leaves out the time's
// last digit, so requests from the same hundredth of a second count as equally new.
int64_t LifeRequest::MsgOrder() const {
  const size_t timeLength = MsgId.find('_');
  if (timeLength != std::string::npos && timeLength > 1)
    if (const auto order = engine::ToNumber<int64_t>(std::string_view(MsgId).substr(0, timeLength - 1)))
      return *order;
  LogManager::Error(LogTags::LifeRequest, "Can not parse MsgId Error:{0}", MsgId);
  return 0;
}

}  // namespace game
