// Requests to the game server about teams and their members.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct GetTeamInfoMessage {
  int64_t teamId = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, teamId); }
};

struct TeamInfo {
  int64_t id = 0;
  int64_t manager = 0;    // id of the member who leads the team
  int32_t helpCount = 0;  // lives that members gave each other in week helpWeek
  int32_t helpWeek = 0;
  std::optional<std::string> name;
  int32_t count = 0;  // number of members
  std::optional<std::string> badge;
  std::optional<std::string> description;
  bool isClosed = false;
  int32_t level = 0;  // level that a player needs to join
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, manager);
    field.Required(3, helpCount);
    field.Required(4, helpWeek);
    field.Required(5, name);
    field.Required(6, count);
    field.Required(7, badge);
    field.Required(8, description);
    field.Required(9, isClosed);
    field.Required(10, level);
  }
};

struct TeamMemberInfo {
  std::optional<std::string> nick;
  int32_t maxLevelReached = 0;
  int32_t helpWeek = 0;
  int32_t helpCount = 0;  // lives given to teammates in week helpWeek
  int64_t Id = 0;
  int32_t clScore = 0;  // score in the champions league
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, nick);
    field.Required(2, maxLevelReached);
    field.Required(3, helpWeek);
    field.Required(4, helpCount);
    field.Required(5, Id);
    field.Optional(6, clScore);
  }
};

struct GetTeamInfoResponseMessage {
  std::optional<TeamInfo> teamInfo;
  std::vector<TeamMemberInfo> teamMembers;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, teamInfo);
    field.Repeated(2, teamMembers);
  }
};

struct TeamChangeAction {
  int32_t action = 0;  // 1: the player joins, 2: the player leaves, 3: a member is kicked
  int64_t userId = 0;
  int64_t teamId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, action);
    field.Required(2, userId);
    field.Required(3, teamId);
  }
};

struct TeamChangeMessage {
  std::vector<TeamChangeAction> actionList;  // oldest first
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, actionList); }
};

struct TeamChangeResponseMessage {
  int32_t success = 0;  // 1: all actions have been carried out
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, success); }
};

}  // namespace wire
