#include "social/team_change_command.h"

#include <algorithm>
#include <optional>
#include <string_view>

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/format.h"

namespace game {
namespace {

// Returns the database key under which the current account's team changes are stored.
std::string ChangesKey() { return UserKey(KeyTeamChangeList); }

void StoreChanges(const std::string& key, const std::string& list) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  if (list.empty())
    properties.DeleteByKey(key);
  else
    properties.UpdateOrCreateValueByKey(key, list);
}

// Returns the stored team changes. Older versions stored a single list for all accounts, which the current
// account takes over.
std::string LoadChanges(const std::string& key) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  if (const auto old = properties.FindValueByKey(KeyTeamChangeList)) {
    Transaction changes(*DatabaseManager::Instance());
    StoreChanges(key, *old);
    properties.DeleteByKey(KeyTeamChangeList);
    changes.Commit();
  }
  return properties.FindValueByKey(key).value_or("");
}

// Adds a change such as "1-1003-106" to the stored ones, which are separated by colons.
void StoreChange(TeamChangeCommand::Action action, int64_t userId, int64_t teamId) {
  const std::string key = ChangesKey();
  std::string list = LoadChanges(key);
  if (!list.empty()) list += ':';
  list += engine::Format("{0}-{1}-{2}", int(action), userId, teamId);
  StoreChanges(key, list);
}

// Removes and returns the part of the text before the next separator. The separator is removed as well.
std::string_view SplitOff(std::string_view& text, char separator) {
  const size_t end = text.find(separator);
  const std::string_view part = text.substr(0, end);
  text.remove_prefix(end == text.npos ? text.size() : end + 1);
  return part;
}

std::optional<wire::TeamChangeAction> ReadChange(std::string_view entry) {
  const auto action = engine::ToNumber<int32_t>(SplitOff(entry, '-'));
  const auto user = engine::ToNumber<int64_t>(SplitOff(entry, '-'));
  const auto team = engine::ToNumber<int64_t>(entry);
  if (!action || !user || !team || *team < 0) return {};
  return wire::TeamChangeAction{*action, *user, *team, {}};
}

// Adds a Leave if the player's last change is a Join, but they aren't in that team according to the game's
// data. They have probably left it on another phone. If they are still in the team, the game reports the join
// again when it next connects to the teams server.
void AddMissingLeave(std::vector<wire::TeamChangeAction>& changes) {
  const UserIdHelper& player = *UserIdHelper::Instance();
  const auto last = std::find_if(changes.rbegin(), changes.rend(),
                                 [&](const auto& change) { return change.userId == player.UserId; });
  if (last == changes.rend() || last->action != TeamChangeCommand::Join || last->teamId == player.TeamId())
    return;
  changes.push_back({TeamChangeCommand::Leave, player.UserId, last->teamId, {}});
}

}  // namespace

TeamChangeCommand::TeamChangeCommand(Action action, int64_t userId, int64_t teamId) {
  if (userId != 0) StoreChange(action, userId, teamId);
}

std::vector<wire::TeamChangeAction> TeamChangeCommand::TeamChangedActionList() {
  std::vector<wire::TeamChangeAction> changes;
  const std::string stored = LoadChanges(ChangesKey());
  for (std::string_view left = stored; !left.empty();)
    if (const auto change = ReadChange(SplitOff(left, ':'))) changes.push_back(*change);
  return changes;
}

void TeamChangeCommand::Fill(Message& message) {
  _key = ChangesKey();
  _sentChanges = LoadChanges(_key);
  message.actionList = TeamChangedActionList();
  AddMissingLeave(message.actionList);
}

// Removes the confirmed changes. Changes that were added while the request was pending stay for the next
// command.
void TeamChangeCommand::PerformSuccessOperation(Reply& reply) {
  const std::string stored = LoadChanges(_key);
  if (reply.success != 1 || _sentChanges.empty() || !stored.starts_with(_sentChanges)) return;
  StoreChanges(_key, stored.substr(std::min(_sentChanges.size() + 1, stored.size())));
}

}  // namespace game
