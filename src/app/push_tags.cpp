#include "app/push_tags.h"

#include <cstdint>
#include <string_view>

#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {

// Compares the service's tags with the player's data.
PushTags::Changes PushTags::OnTagsRecieved(const Tags& tags) {
  for (const auto& [key, value] : tags) LogManager::Debug(LogTags::GameStarter, "Received the tag {0}.", key);
  Changes changes;
  const auto add = [&](std::string_view key, const std::string& value) {
    if (!tags.contains(key)) changes.Send.emplace(key, value);
  };
  const auto addOrUpdate = [&](std::string_view key, const std::string& value) {
    const auto stored = tags.find(key);
    if (stored == tags.end() || stored->second != value) changes.Send.emplace(key, value);
  };
  const auto remove = [&](std::string_view key) { changes.Delete.emplace_back(key); };
  const UserIdHelper& user = *UserIdHelper::Instance();
  const int64_t now = engine::Clock::Current().UtcSeconds();

  if (user.IsConnectedToFb())
    addOrUpdate(Constants::PushFBTag, user.FacebookId);
  else if (tags.contains(Constants::PushFBTag))
    remove(Constants::PushFBTag);
  if (user.IsPaidUser) add(Constants::PushPayerTag, "1");
  addOrUpdate(Constants::PushLevelTag, engine::ToText(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
  addOrUpdate(Constants::PushUserIdTag, engine::ToText(user.UserId));
  addOrUpdate(Constants::PushTeamIdTag, engine::ToText(user.TeamId()));
  addOrUpdate(Constants::PushTimezoneTag, engine::ToText(engine::Clock::Current().LocalOffset(now) / 3600));
  add(Constants::PushTcClaimedTag, "0");
  if (tags.contains(Constants::PushVersionTag)) {  // obsolete, like PushEnvironmentTag
    remove(Constants::PushVersionTag);
    remove(Constants::PushEnvironmentTag);
  }
  return changes;
}

}  // namespace game
