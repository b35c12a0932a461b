#include "social/team_change_command.h"

#include <optional>
#include <string_view>

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"

namespace game {
namespace {

std::string Stored() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyTeamChangeList).value_or("");
}

// Cuts off what comes before the next mark.
std::string_view Next(std::string_view& text, char mark) {
  const size_t end = text.find(mark);
  const std::string_view part = text.substr(0, end);
  text.remove_prefix(end == text.npos ? text.size() : end + 1);
  return part;
}

std::optional<wire::TeamChangeAction> Read(std::string_view entry) {
  const auto action = engine::ToNumber<int32_t>(Next(entry, '-'));
  const auto user = engine::ToNumber<int64_t>(Next(entry, '-'));
  const auto team = engine::ToNumber<int64_t>(entry);
  if (!action || !user || !team || *team < 0) return {};
  return wire::TeamChangeAction{*action, *user, *team, {}};
}

}  // namespace

TeamChangeCommand::TeamChangeCommand(Action action, int64_t userId, int64_t teamId) {
  if (userId == 0) return;
  std::string list = Stored();
  if (!list.empty()) list += ':';
  list += engine::Format("{0}-{1}-{2}", int(action), userId, teamId);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyTeamChangeList, list);
}

std::vector<wire::TeamChangeAction> TeamChangeCommand::TeamChangedActionList() {
  std::vector<wire::TeamChangeAction> changes;
  const std::string stored = Stored();
  for (std::string_view left = stored; !left.empty();)
    if (const auto change = Read(Next(left, ':'))) changes.push_back(*change);
  return changes;
}

void TeamChangeCommand::Fill(Message& message) {
  _told = Stored();
  message.actionList = TeamChangedActionList();
}

// What came meanwhile goes on waiting.
void TeamChangeCommand::PerformSuccessOperation(Reply& reply) {
  const std::string stored = Stored();
  if (reply.success != 1 || _told.empty() || !stored.starts_with(_told)) return;
  if (stored == _told) return SimpleDbPropertyDao::Instance()->DeleteByKey(KeyTeamChangeList);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyTeamChangeList,
                                                            stored.substr(_told.size() + 1));
}

}  // namespace game
