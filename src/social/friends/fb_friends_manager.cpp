#include "social/friends/fb_friends_manager.h"

#include <algorithm>
#include <utility>

#include "data/facebook_leaderboard_dao.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"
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

void StoreNames(const FBFriendsManager::Friends& friends, bool areAll) {
  std::vector<std::pair<std::string, std::string>> names;
  for (const FacebookFriend& person : friends) names.emplace_back(person.Id, person.Name);
  FacebookLeaderboardDAO::Instance()->BatchInsertOrUpdateFacebookName(names, areAll);
}

}  // namespace

void FBFriendsManager::GetOrRequestGameFriendList(Complete onComplete) {
  GetOrRequest(_gameFriends, gameFriends, std::move(onComplete));
}

void FBFriendsManager::GetOrRequestInvitableFriendList(Complete onComplete) {
  GetOrRequest(_invitableFriends, invitableFriends, std::move(onComplete));
}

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
  const engine::Value& data = response[key]["data"];
  if (!data.IsList()) return {};
  Friends friends;
  for (const engine::Value& entry : data.Items()) {
    FacebookFriend person{entry["id"].AsString(), StringExtensions::Printable(entry["name"].AsString()),
                          entry["picture"]["data"]["url"].AsString()};
    if (person.Id.empty()) continue;
    _names->insert_or_assign(person.Id, Names{ShortName(person.Name), person.Name});
    friends.push_back(std::move(person));
  }
  if (key == gameFriends) {
    StoreNames(friends, response[key]["paging"]["next"].IsNull());
    engine::Random::Visuals().Shuffle(friends);
  } else {
    std::ranges::sort(friends, {}, &FacebookFriend::Name);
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

std::string FBFriendsManager::FormatFacebookName(std::string_view facebookName) {
  const std::string_view name = StringExtensions::Trim(facebookName);
  if (name.empty()) return {};
  const std::string first(name.substr(0, name.find(' ')));
  const size_t last = name.rfind(' ');
  if (last == name.npos) return first + " ";
  const std::string_view family = name.substr(last + 1);
  return first + " " + std::string(family.substr(0, engine::CharacterEnd(family, 0))) + ".";
}

void FBFriendsManager::Invite(std::vector<std::string> ids, std::function<void(bool)> onInviteComplete) {
  FacebookSession::Instance()->Send(
      {engine::Term("InviteTitle"), engine::Term("InviteMessage"), std::move(ids), "invite"},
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
