// Messages about the team chest, which a team fills with stars.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "wire/team_messages.h"

namespace wire {

struct TcStatusMessage {
  int64_t eventId = 0;  // id of the EventData
  int64_t teamId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, eventId);
    field.Required(2, teamId);
  }
};

struct TcMemberInfo {
  int64_t id = 0;
  int32_t progress = 0;  // stars that the member has contributed
  int32_t claimed = 0;   // 1: the member has claimed the reward
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, progress);
    field.Required(3, claimed);
  }
};

struct TcStatusResponseMessage {
  // 0: error, 1: not full yet, 2: full, 3: over, 4: the player has already opened a chest in this event
  int32_t status = 0;
  int64_t eventId = 0;
  int32_t progress = 0;  // stars in the chest
  int32_t target = 0;    // stars needed to fill the chest
  std::optional<TeamInfo> teamInfo;
  std::vector<TeamMemberInfo> teamMembers;
  std::vector<TcMemberInfo> chestMembers;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, status);
    field.Required(2, eventId);
    field.Required(3, progress);
    field.Required(4, target);
    field.Required(5, teamInfo);
    field.Repeated(6, teamMembers);
    field.Repeated(7, chestMembers);
  }
};

struct TcClaimMessage {
  int64_t eventId = 0;
  int64_t teamId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, eventId);
    field.Required(2, teamId);
  }
};

struct TcClaimResponseMessage {
  int32_t success = 0;
  int64_t eventId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, success);
    field.Required(2, eventId);
  }
};

}  // namespace wire
