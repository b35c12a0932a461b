// Messages about the team tournament, in which the teams of a group compete for the most stars.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct TtStatusMessage {
  int64_t eventId = 0;  // id of the EventData
  int64_t groupId = 0;  // 0 if it is unknown
  int64_t teamId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, eventId);
    field.Required(2, groupId);
    field.Required(3, teamId);
  }
};

struct TtTeamInfo {
  int64_t teamId = 0;
  std::optional<std::string> teamName;
  std::optional<std::string> teamBadge;
  int32_t starCount = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, teamId);
    field.Required(2, teamName);
    field.Required(3, teamBadge);
    field.Required(4, starCount);
  }
};

struct TtMemberInfo {
  int64_t id = 0;
  std::optional<std::string> nick;
  int32_t progress = 0;  // stars that the member has won
  int32_t disabled = 0;  // 1: the member doesn't count for the team
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, nick);
    field.Required(3, progress);
    field.Required(4, disabled);
  }
};

struct TtStatusResponseMessage {
  int32_t status = 0;  // 0: error, 1: not taking part, 2: taking part, 3: over, 4: too many requests
  int64_t groupId = 0;
  int64_t teamId = 0;                 // 0: the player is in no team
  int32_t disabled = 0;               // 1: the player doesn't take part
  int32_t claimed = 0;                // 1: the player has claimed the reward
  int32_t count = 0;                  // number of members who share the reward
  std::vector<TtTeamInfo> teams;      // all teams of the group
  std::vector<TtMemberInfo> members;  // members of the player's team
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, status);
    field.Required(2, groupId);
    field.Required(3, teamId);
    field.Required(4, disabled);
    field.Required(5, claimed);
    field.Required(6, count);
    field.Repeated(7, teams);
    field.Repeated(8, members);
  }
};

struct TtClaimMessage {
  int64_t eventId = 0;
  int32_t rank = 0;  // the team's place in the group, from 1
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, eventId);
    field.Required(2, rank);
  }
};

struct TtClaimResponseMessage {
  int32_t success = 0;  // 0: rejected
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, success); }
};

}  // namespace wire
