// Messages about the champions league: its levels, groups and scores.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "wire/types.h"

namespace wire {

// The player's status in the league. The database stores these names.
enum class ClStatusType : int32_t { CLOSED, OPEN, CONNECTED, FINISHED };
constexpr EnumRange RangeOf(ClStatusType) { return {"ClStatusType", 3}; }

// Result of joining the league. NO_NICKNAME: the player has to choose a nickname and join again.
enum class ClJoinStatusType : int32_t { SUCCESS, FAILED, NO_NICKNAME };
constexpr EnumRange RangeOf(ClJoinStatusType) { return {"ClJoinStatusType", 2}; }

struct ClMember {
  std::optional<std::string> id;  // the player's user id
  std::optional<std::string> nickname;
  int32_t score = 0;      // number of league levels that the player has won, plus one
  int64_t enterDate = 0;  // if scores are equal, the earlier date ranks higher
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, nickname);
    field.Required(3, score);
    field.Required(4, enterDate);
  }
};

struct ClLeaderboard {
  int32_t groupId = 0;
  std::vector<ClMember> members;  // in any order
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, groupId);
    field.Repeated(2, members);
  }
};

struct ClStatusMessage {
  int32_t maxLevel = 0;  // the highest level that the player has won
  int32_t groupId = 0;   // 0: the player isn't in the league
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, maxLevel);
    field.Optional(2, groupId);
  }
};

struct ClStatusResponseMessage {
  ClStatusType status = ClStatusType::CLOSED;
  int32_t ClId = 0;      // id of the league
  int64_t duration = 0;  // seconds until the league ends
  std::optional<ClLeaderboard> leaderboard;
  std::string levels;   // a line per league level: number of the game's level, comma, extra moves
  std::string rewards;  // prizes by rank, in JSON
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, status);
    field.Optional(2, ClId);
    field.Optional(3, duration);
    field.Optional(4, leaderboard);
    field.Optional(5, levels);
    field.Optional(6, rewards);
  }
};

struct ClJoinMessage {
  int32_t ClId = 0;
  std::string nickname;  // sent after the response NO_NICKNAME
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, ClId);
    field.Optional(2, nickname);
  }
};

struct ClJoinResponseMessage {
  ClJoinStatusType status = ClJoinStatusType::SUCCESS;
  std::optional<ClLeaderboard> leaderboard;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, status);
    field.Optional(2, leaderboard);
  }
};

struct ClGetLeaderboardMessage {
  int32_t groupId = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, groupId); }
};

struct ClGetLeaderboardResponseMessage {
  std::optional<ClLeaderboard> leaderboard;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, leaderboard); }
};

struct ClSyncLevelMessage {
  int32_t index = 0;    // next league level to be won, from 1
  int32_t levelId = 0;  // number of the corresponding level of the game
  int32_t ClId = 0;
  int32_t star = 0;  // stars won since the last report
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, index);
    field.Required(2, levelId);
    field.Required(3, ClId);
    field.Optional(4, star);
  }
};

struct ClSyncLevelResponseMessage {
  std::optional<ClLeaderboard> leaderboard;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, leaderboard); }
};

struct ClClaimMessage {
  int32_t ClId = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, ClId); }
};

struct ClClaimResponseMessage {
  int32_t success = 0;  // ignored: the result code decides
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, success); }
};

struct ClUserScoresMessage {
  std::vector<int64_t> idList;  // user ids
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, idList); }
};

struct ClUserScoresResponseMessage {
  std::vector<ClMember> member;  // only id and score are used
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, member); }
};

}  // namespace wire
