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

PushTags::Changes PushTags::OnTagsRecieved(const Tags& tags) {
  for (const auto& [key, value] : tags) LogManager::Debug(LogTags::GameStarter, "Received the tag {0}.", key);
  Changes changes;
  const auto hasTag = [&](std::string_view key) { return tags.contains(key); };
  const auto correct = [&](std::string_view key, const std::string& value) {
    const auto found = tags.find(key);
    if (found == tags.end() || found->second != value) changes.Send.emplace(key, value);
  };
  const UserIdHelper& user = *UserIdHelper::Instance();
  const int64_t now = engine::Clock::Current().UtcSeconds();

  if (user.IsConnectedToFb())
    correct(Constants::PushFBTag, user.FacebookId);
  else if (hasTag(Constants::PushFBTag))
    changes.Delete.emplace_back(Constants::PushFBTag);
  if (user.IsPaidUser && !hasTag(Constants::PushPayerTag)) correct(Constants::PushPayerTag, "1");
  correct(Constants::PushLevelTag, engine::ToText(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
  correct(Constants::PushUserIdTag, engine::ToText(user.UserId));
  correct(Constants::PushTeamIdTag, engine::ToText(user.TeamId()));
  correct(Constants::PushTimezoneTag, engine::ToText(engine::Clock::Current().LocalOffset(now) / 3600));
  if (!hasTag(Constants::PushTcClaimedTag)) correct(Constants::PushTcClaimedTag, "0");
  if (hasTag(Constants::PushVersionTag))
    for (const auto key : {Constants::PushVersionTag, Constants::PushEnvironmentTag})
      changes.Delete.emplace_back(key);
  return changes;
}

}  // namespace game
