// A player's record on the teams server.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct SocialUser {
  SocialUser() = default;
  // Throws RecordError if an id is invalid; see ReadRecord.
  explicit SocialUser(const engine::Value& map);

  int64_t Id = 0;
  std::string Nick, Country;
  int64_t TeamId = 0;  // 0 without a team
  int64_t MaxLevelReached = 0;
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in HelpWeek (TessaryDateTime::GetServerWeek)
  int64_t Campaigns = 0, OrderNo = 0, KickedCount = 0;
  int CLScore = 0;  // score in the champions league, from the game server

  // Describes the player for the log.
  std::string Text() const;
};

}  // namespace game
