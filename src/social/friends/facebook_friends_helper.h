// Scores of the player's Facebook friends in each level.
#pragma once

#include <vector>

#include "engine/per_run.h"
#include "shell/simple_limited_cache.h"
#include "wire/leaderboard_messages.h"

namespace game {

// In-memory cache of the friends' scores in up to 1,000 levels, as sent by the game server.
class FacebookFriendsHelper {
 public:
  static void AddScores(int levelNo, std::vector<wire::FriendScore> scores) {
    _scores->Put(levelNo, std::move(scores));
  }
  // Returns the friends' scores in a level, or null if they haven't been received yet.
  static const std::vector<wire::FriendScore>* GetScores(int levelNo) { return _scores->Get(levelNo); }
  static void Reset() { _scores->Clear(); }

 private:
  using Scores = SimpleLimitedCache<int, std::vector<wire::FriendScore>>;
  static inline engine::PerRun<Scores> _scores{Scores(1000)};
};

}  // namespace game
