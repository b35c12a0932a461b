// How the player's friends did in the levels.
#pragma once

#include <vector>

#include "engine/per_run.h"
#include "social/simple_limited_cache.h"
#include "wire/leaderboard_messages.h"

namespace game {

// Keeps what the game server told in this run, for the last 1,000 levels.
class FacebookFriendsHelper {
 public:
  static void AddScores(int levelNo, std::vector<wire::FriendScore> scores) {
    _scores->Put(levelNo, std::move(scores));
  }
  // The friends' scores in a level, or none while the server wasn't asked.
  static const std::vector<wire::FriendScore>* GetScores(int levelNo) { return _scores->Get(levelNo); }
  static void Reset() { _scores->Clear(); }

 private:
  using Scores = SimpleLimitedCache<int, std::vector<wire::FriendScore>>;
  static inline engine::PerRun<Scores> _scores{Scores(1000)};
};

}  // namespace game
