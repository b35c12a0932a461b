// A player, as the teams server knows him.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct SocialUser {
  SocialUser() = default;
  // Throws RecordError for nonsense; see ReadRecord.
  explicit SocialUser(const engine::Value& map);

  int64_t Id = 0;
  std::string Nick, Country;
  int64_t TeamId = 0;  // 0 in no team
  int64_t MaxLevelReached = 0;
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in that week (TessaryDateTime::GetServerWeek)
  int64_t Campaigns = 0, OrderNo = 0, KickedCount = 0;
  int CLScore = 0;  // in the champions league; the game server tells it

  // The same player, whatever has changed about him.
  bool operator==(const SocialUser& other) const { return Id == other.Id; }
  // For the log.
  std::string Text() const;
};

}  // namespace game
