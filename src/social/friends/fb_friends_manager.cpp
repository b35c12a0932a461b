#include "social/friends/fb_friends_manager.h"

#include <algorithm>
#include <utility>

#include "data/facebook_leaderboard_dao.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"
#include "engine/guard.h"
#include "engine/random.h"
#include "engine/texts.h"
#include "engine/utf8.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "social/friends/facebook_executor.h"
#include "social/friends/facebook_friends_helper.h"

namespace game {
namespace {

constexpr std::string_view gameFriends = "friends", invitableFriends = "invitable_friends";

std::string ShortName(std::string_view name) {
  const std::string_view first = name.substr(0, name.find(' '));
  if (engine::TruncateText(first, 10) == first) return std::string(first);
  return std::string(engine::TruncateText(first, 9)) + ".";
}

// Adds the friends to their leaderboard, unless the disk is full. `areAll`: whether the player has no other
// friends.
void StoreNames(const FBFriendsManager::Friends& friends, bool areAll) {
  std::vector<std::pair<std::string, std::string>> names;
  for (const FacebookFriend& person : friends) names.emplace_back(person.Id, person.Name);
  engine::RunGuarded("FBFriendsManager", [&] {
    FacebookLeaderboardDAO::Instance()->BatchInsertOrUpdateFacebookName(names, areAll);
  });
}

}  // namespace

void FBFriendsManager::GetOrRequestGameFriendList(Complete onComplete) {
  GetOrRequest(_gameFriends, gameFriends, std::move(onComplete));
}

void FBFriendsManager::GetOrRequestInvitableFriendList(Complete onComplete) {
  GetOrRequest(_invitableFriends, invitableFriends, std::move(onComplete));
}

// `list` and `key` are static members and constants, so the callback can refer to them.
void FBFriendsManager::GetOrRequest(engine::PerRun<List>& list, std::string_view key, Complete onComplete) {
  FacebookSession& session = *FacebookSession::Instance();
  if (*list || !session.IsLoggedIn()) return onComplete(list->value_or(Friends()));
  const std::string path =
      engine::Format("/me?fields=id,name,{0}.fields(picture.height(100).width(100),name).limit(1000)", key);
  session.Get(path, [&list, key, onComplete](const FacebookResponse& response) {
    if (response.Error.empty()) {
      if (List friends = ProcessFriendList(response.Result, key)) list = std::move(friends);
    } else {
      FacebookExecutor::ProcessError(response);
      LogManager::Error(LogTags::FBFriendsManager, "Cannot load the list of {0}: {1}", key, response.Error);
    }
    onComplete(list->value_or(Friends()));
  });
}

FBFriendsManager::List FBFriendsManager::ProcessFriendList(const engine::Value& response,
                                                           std::string_view key) {
  const engine::Value& list = response[key];
  if (!list["data"].IsList()) return {};
  Friends friends = ReadFriends(list["data"]);
  if (key == gameFriends) {
    const bool isLastPage = list["paging"]["next"].IsNull();
    StoreNames(friends, isLastPage);
    engine::Random::Visuals().Shuffle(friends);
  } else {  // InviteFriendsDialog shows the friends in this order
    std::ranges::sort(friends, {}, [](const FacebookFriend& person) { return engine::SortKey(person.Name); });
  }
  return friends;
}

FBFriendsManager::Friends FBFriendsManager::ReadFriends(const engine::Value& list) {
  Friends friends;
  for (const engine::Value& entry : list.Items()) {
    FacebookFriend person{entry["id"].AsString(), StringExtensions::Printable(entry["name"].AsString()),
                          entry["picture"]["data"]["url"].AsString()};
    if (person.Id.empty()) continue;
    _names->insert_or_assign(person.Id, Names{ShortName(person.Name), person.Name});
    friends.push_back(std::move(person));
  }
  return friends;
}

std::string FBFriendsManager::GetShortNameWithFacebookId(const std::string& facebookId) {
  const auto found = _names->find(facebookId);
  return found == _names->end() ? "No Name" : found->second.Short;
}

std::string FBFriendsManager::GetFullNameWithFacebookId(const std::string& facebookId) {
  const auto found = _names->find(facebookId);
  return found == _names->end() ? "No Name" : found->second.Full;
}

// Returns the first name, a space and, if there is a last name, its initial.
std::string FBFriendsManager::FormatFacebookName(std::string_view facebookName) {
  const std::string_view name = StringExtensions::Trim(facebookName);
  if (name.empty()) return {};
  std::string formatted = std::string(name.substr(0, name.find(' '))) + " ";
  const size_t lastSpace = name.rfind(' ');
  if (lastSpace == name.npos) return formatted;
  const std::string_view lastName = name.substr(lastSpace + 1);
  const std::string_view initial = lastName.substr(0, engine::CharacterEnd(lastName, 0));
  return formatted + std::string(initial) + ".";
}

void FBFriendsManager::Invite(std::vector<std::string> ids, std::function<void(bool)> onInviteComplete) {
  FacebookSession::Instance()->Send({.Title = engine::Term("InviteTitle"),
                                     .Message = engine::Term("InviteMessage"),
                                     .Recipients = std::move(ids),
                                     .Data = "invite"},
                                    [onInviteComplete](const FacebookResponse& response) {
                                      FacebookExecutor::ProcessError(response);
                                      onInviteComplete(!response.Cancelled && response.Error.empty());
                                    });
}

void FBFriendsManager::Reset() {
  _names->clear();
  _gameFriends = List();
  _invitableFriends = List();
  FacebookFriendsHelper::Reset();
  FacebookLeaderboardDAO::Instance()->Reset();
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyGameFriendsCount);
}

}  // namespace game
