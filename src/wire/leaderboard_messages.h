// Messages about friends' scores and leaderboards.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

struct FriendScore {
  std::string facebookId;
  int32_t score = 0;  // the friend's score in the requested level, or the friend's latest level
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, facebookId);
    field.Optional(2, score);
  }
};

struct GetFriendsScoresMessage {
  int32_t levelNo = 0;
  std::vector<std::string> friends;  // Facebook ids
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, levelNo);
    field.Repeated(2, friends);
  }
};

struct GetFriendsScoresResponseMessage {
  std::vector<FriendScore> scores;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, scores); }
};

struct FriendsLatestLevelsMessage {
  std::vector<std::string> fbIdList;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, fbIdList); }
};

struct FriendsLatestLevelsResponseMessage {
  std::vector<FriendScore> latestLevels;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, latestLevels); }
};

struct GetFacebookLeaderboardMessage {
  std::vector<std::string> facebookIdList;  // the friends, then the player
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, facebookIdList); }
};

struct FacebookLeaderboardEntry {
  std::optional<std::string> facebookId;
  int32_t level = 0;
  int64_t teamId = 0;
  std::optional<std::string> badge;  // badge of the team
  int32_t score = 0;
  std::string teamName;
  std::string nickname;
  int32_t clScore = 0;  // score in the champions league
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, facebookId);
    field.Required(2, level);
    field.Required(3, teamId);
    field.Required(4, badge);
    field.Optional(5, score);
    field.Optional(6, teamName);
    field.Optional(7, nickname);
    field.Optional(8, clScore);
  }
};

struct GetFacebookLeaderboardResponseMessage {
  std::vector<FacebookLeaderboardEntry> leaderboard;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, leaderboard); }
};

struct PlayersLeaderboardEntry {
  int32_t score = 0;
  int32_t clScore = 0;  // score in the champions league
  std::optional<std::string> nickname;
  int64_t teamId = 0;
  std::optional<std::string> teamBadge;
  std::optional<std::string> teamName;
  int64_t updateTime = 0;  // if scores are equal, the earlier time ranks higher
  int64_t userId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, score);
    field.Required(2, clScore);
    field.Required(3, nickname);
    field.Required(4, teamId);
    field.Required(5, teamBadge);
    field.Required(6, teamName);
    field.Required(7, updateTime);
    field.Required(8, userId);
  }
};

struct GetPlayersLeaderboardResponseMessage {
  std::vector<PlayersLeaderboardEntry> leaderboard;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, leaderboard); }
};

struct TeamLeaderboardEntryData {
  int64_t id = 0;
  std::optional<std::string> name;
  int32_t count = 0;  // number of members
  std::optional<std::string> badge;
  int32_t score = 0;
  int32_t order = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Required(2, name);
    field.Required(3, count);
    field.Required(4, badge);
    field.Required(5, score);
    field.Optional(6, order);
  }
};

struct GetTeamLeaderboardResponseMessage {
  std::vector<TeamLeaderboardEntryData> teamList;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, teamList); }
};

// Body of GET_ALL_LEADERBOARDS_RESPONSE: the leaderboards of the world and of the player's country
struct GetAllLeaderboardsResponseMessage {
  std::optional<GetTeamLeaderboardResponseMessage> globalTeamLeaderboard;
  std::optional<GetTeamLeaderboardResponseMessage> localTeamLeaderboard;
  std::optional<GetPlayersLeaderboardResponseMessage> globalPlayerLeaderboard;
  std::optional<GetPlayersLeaderboardResponseMessage> localPlayerLeaderboard;
  std::optional<std::string> nativeName;  // name of the country; "Local" if there is none
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, globalTeamLeaderboard);
    field.Required(2, localTeamLeaderboard);
    field.Required(3, globalPlayerLeaderboard);
    field.Required(4, localPlayerLeaderboard);
    field.Required(5, nativeName);
  }
};

}  // namespace wire
