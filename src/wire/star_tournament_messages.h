// Messages about the star tournament, in which the players of a group compete for the most stars.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct StStatusMessage {
  int32_t withList = 0;  // 1: the reply has to list the members
  int64_t groupId = 0;   // 0 if it is unknown
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, withList);
    field.Required(2, groupId);
  }
};

struct StMemberInfo {
  int64_t userId = 0;
  std::optional<std::string> nickname;
  int64_t teamId = 0;
  std::optional<std::string> teamName;
  std::optional<std::string> teamBadge;
  int32_t starCount = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, userId);
    field.Required(2, nickname);
    field.Required(3, teamId);
    field.Required(4, teamName);
    field.Required(5, teamBadge);
    field.Required(6, starCount);
  }
};

struct StStatusResponseMessage {
  int32_t status = 0;  // 0: error, 1: not taking part, 2: taking part, 3: prize claimed, 4: too many requests
  int64_t groupId = 0;
  int32_t rank = 0;
  std::vector<StMemberInfo> members;  // empty: the members of the last reply are still valid
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, status);
    field.Required(2, groupId);
    field.Required(3, rank);
    field.Repeated(4, members);
  }
};

struct StClaimMessage {
  int64_t groupId = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, groupId); }
};

struct StClaimResponseMessage {
  int32_t success = 0;  // 0: rejected
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, success); }
};

}  // namespace wire
