// The server's response to a player who joins a team.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/value.h"
#include "social/chat_message.h"
#include "social/team.h"

namespace game {

struct JoinData {
  JoinData() = default;
  // Throws RecordError if the team is missing; see ReadRecord.
  explicit JoinData(const engine::Value& map);

  Team CurrentTeam;
  int64_t ServerTime = 0;  // milliseconds
  // Recent lines of the chat, newest first. Each open request for lives contains the number of lives given so
  // far. Completed requests are left out.
  std::vector<ChatMessage> Messages;
};

}  // namespace game
