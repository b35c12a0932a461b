#include "analytics/lumo_analytics.h"

#include "board/level.h"
#include "board/level_builder.h"
#include "shell/guid.h"

namespace game {

void LumoAnalytics::UpdateSessionId() { SessionId = NewGuid(); }

std::string LumoAnalytics::GameplayId() {
  const Level* level = LevelBuilder::ActiveLevel();
  return level ? level->GameId : std::string();
}

}  // namespace game
