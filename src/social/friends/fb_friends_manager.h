// Loads the lists of the player's Facebook friends, and sends invitations to them.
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

  // Get the friends who play the game, or those who can be invited. A list that has been received is kept
  // until Reset. If the request fails, `onComplete` receives an empty list, and the next call tries again.
  static void GetOrRequestGameFriendList(Complete onComplete);
  static void GetOrRequestInvitableFriendList(Complete onComplete);
  // Whether the list of friends who play the game has been received, even if it is empty.
  static bool AreGameFriendsKnown() { return _gameFriends->has_value(); }

  // Return the name of a Facebook friend, or "No Name" if no friend with this id has been loaded.
  static std::string GetShortNameWithFacebookId(const std::string& facebookId);
  static std::string GetFullNameWithFacebookId(const std::string& facebookId);
  // Returns "Anna L." for "Anna Maria Lopez".
  static std::string FormatFacebookName(std::string_view facebookName);

  // Asks the player for confirmation, then invites friends to play.
  static void Invite(std::vector<std::string> ids, std::function<void(bool sent)> onInviteComplete);

  // Deletes all friends and their scores.
  static void Reset();

 private:
  using List = std::optional<Friends>;

  static void GetOrRequest(engine::PerRun<List>& list, std::string_view key, Complete onComplete);
  static List ProcessFriendList(const engine::Value& response, std::string_view key);
  static Friends ReadFriends(const engine::Value& list);

  struct Names {
    std::string Short, Full;
  };
  static inline engine::PerRun<std::map<std::string, Names>> _names;
  static inline engine::PerRun<List> _gameFriends, _invitableFriends;
};

}  // namespace game
