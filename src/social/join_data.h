// What the server tells a player who joins a team.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/value.h"
#include "social/chat_message.h"
#include "social/team.h"

namespace game {

struct JoinData {
  JoinData() = default;
  // Throws RecordError when there is no team in it; see ReadRecord.
  explicit JoinData(const engine::Value& map);

  Team CurrentTeam;
  int64_t ServerTime = 0;  // milliseconds
  // What was said and happened lately, the newest first, with the requests for lives as they stand now.
  // Those that got all their lives are left out.
  std::vector<ChatMessage> Messages;
};

}  // namespace game
