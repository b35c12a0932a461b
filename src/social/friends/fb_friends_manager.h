// The player's friends at Facebook.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/per_run.h"
#include "engine/value.h"
#include "social/friends/facebook_friend.h"

namespace game {

class FBFriendsManager {
 public:
  using Friends = std::vector<FacebookFriend>;
  using Complete = std::function<void(const Friends&)>;

  // Those who play the game, and those who can be invited. Facebook is asked once in a run. Without an answer
  // there are none, and the next call asks again.
  static void GetOrRequestGameFriendList(Complete onComplete);
  static void GetOrRequestInvitableFriendList(Complete onComplete);
  // Whether Facebook has told who plays the game, even if that is nobody.
  static bool AreGameFriendsKnown() { return _gameFriends->has_value(); }

  // Of everybody in these lists; "No Name" for others.
  static std::string GetShortNameWithFacebookId(const std::string& facebookId);
  static std::string GetFullNameWithFacebookId(const std::string& facebookId);
  // "Anna L." for Anna Maria Lopez.
  static std::string FormatFacebookName(std::string_view facebookName);

  // Asks friends to come and play; the player can still say no.
  static void Invite(std::vector<std::string> ids, std::function<void(bool sent)> onInviteComplete);

  // Forgets them all, with their scores.
  static void Reset();

 private:
  using List = std::optional<Friends>;

  static void GetOrRequest(engine::PerRun<List>& list, std::string_view key, Complete onComplete);
  static List ProcessFriendList(const engine::Value& answer, std::string_view key);

  struct Names {
    std::string Short, Full;
  };
  static inline engine::PerRun<std::map<std::string, Names>> _names;
  static inline engine::PerRun<List> _gameFriends, _invitableFriends;
};

}  // namespace game
