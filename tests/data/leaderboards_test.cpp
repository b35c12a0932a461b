#include <gtest/gtest.h>

#include "data/player_data.h"
#include "wire/leaderboard_messages.h"
#include "wire/team_chest_messages.h"

namespace game {
namespace {

struct Leaderboards : testing::Test {
  PlayerData Data;
};

wire::FacebookLeaderboardEntry Friend(std::string id, int level, int leagueStage = 0) {
  return {
      .facebookId = id, .level = level, .teamId = 5, .badge = "cat", .nickname = "N", .clScore = leagueStage};
}

TEST_F(Leaderboards, AddFriendsByNameAndThenTheirLevels) {
  FacebookLeaderboardDAO& friends = Data.Friends;
  friends.UpdateCurrentUser();
  EXPECT_EQ(friends.GetFacebookFriendsCount(), -1) << "the player isn't connected to Facebook";
  EXPECT_EQ(friends.CountAll(), 0);

  Data.User.FacebookId = "me";
  Data.Levels.SaveOrUpdateLevel(44, 1, 1);
  friends.UpdateCurrentUser();
  EXPECT_EQ(friends.GetHighestFriendLevel(), -1) << "there are no friends yet";
  friends.BatchInsertOrUpdateFacebookName({{"a", "Ann"}, {"b", "Bob"}, {"c", "C"}}, true);
  friends.BatchInsertOrUpdateFacebookName({{"c", "Cem"}}, false);
  EXPECT_TRUE(
      friends.UpdateFromBackend({.leaderboard = {Friend("a", 40), Friend("b", 30, 12), Friend("c", 40, 2)}}));

  std::vector<std::string> ranking;
  for (const LeaderboardItemEntity& item : friends.GetLeaderBoardEntries()) ranking.push_back(item.Name);
  EXPECT_EQ(ranking, (std::vector<std::string>{" ", "Cem", "Bob", "Ann"})) << "the player has no name yet";
  EXPECT_EQ(friends.GetHighestFriendLevel(), 40);
  EXPECT_EQ(friends.GetFacebookFriendsCount(), 3);

  EXPECT_FALSE(friends.UpdateFromBackend({.leaderboard = {Friend("a", 50), Friend("stranger", 1)}}));
  EXPECT_EQ(friends.GetHighestFriendLevel(), 40) << "an unknown friend must reject the whole response";
}

TEST_F(Leaderboards, ReplaceOneListAndUpdateThePlayersOwnRows) {
  PlayersLeaderboardDAO& players = Data.Players;
  const int64_t me = (int64_t{1} << 32) + 1, better = 4, worse = 3;  // accounts
  Data.User.UserId = me;
  Data.User.UpdateNickName("Me");
  Data.Levels.SaveOrUpdateLevel(109, 1, 1);
  players.UpdateFromBackend({.leaderboard = {{.score = 7, .userId = 7}}}, LeaderboardType::Local);
  players.UpdateFromBackend({.leaderboard = {{.score = 1, .updateTime = me, .userId = me},
                                             {.score = 100, .clScore = 10, .updateTime = 2, .userId = worse},
                                             {.score = 110, .updateTime = 1, .userId = better}}},
                            LeaderboardType::Global);
  players.UpdateCurrentUserTeam({7, "Cats", "cat"});

  const auto found = players.GetLeaderBoardEntries(LeaderboardType::Global);
  ASSERT_EQ(found.size(), 3u);
  EXPECT_EQ(found[0].UserId, better) << "of two equal players, the earlier one ranks higher";
  EXPECT_EQ(found[1].UserId, me);
  EXPECT_EQ(found[1].UpdateTime, me);
  EXPECT_EQ(found[1].Score, 109 + 1) << "the score is the player's current level";
  EXPECT_EQ(found[1].NickName, "Me");
  EXPECT_EQ(found[1].TeamName, "Cats");
  EXPECT_EQ(found[2].UserId, worse);
  players.UpdateFromBackend({}, LeaderboardType::Global);
  EXPECT_EQ(players.CountAll(), 1) << "the local leaderboard must stay";
}

TEST_F(Leaderboards, UpdateTeamScoresWhenMembersChange) {
  TeamLeaderboardDAO& teams = Data.Teams;
  constexpr int64_t cats = 7, dogs = 8;
  teams.UpdateFromBackend(
      {.teamList = {{.id = cats, .name = "Cats", .score = 500}, {.id = dogs, .score = 520}}},
      LeaderboardType::Global);
  teams.UpdateFromBackend({.teamList = {{.id = cats, .score = 500}}}, LeaderboardType::Local);
  constexpr int newMembersLevel = 50;
  teams.UpdateUserTeamIfPossible(cats, newMembersLevel);
  EXPECT_EQ(teams.GetLeaderBoardEntries(LeaderboardType::Global)[0].Name, "Cats");
  EXPECT_EQ(teams.GetLeaderBoardEntries(LeaderboardType::Local)[0].Score, 500 + newMembersLevel);
  EXPECT_FALSE(teams.UpdateTeamScoreIfPossibleInAllLeaderboards(cats, 550)) << "the score is the same";
  EXPECT_TRUE(teams.UpdateTeamScoreIfPossibleInAllLeaderboards(cats, 551));
}

TEST_F(Leaderboards, StoreWhichStarsTheTeamChestHasShown) {
  TeamChestDao& chest = Data.TeamChest;
  constexpr int64_t event = 42, me = 1, you = 2, formerMember = 99;
  wire::TcStatusResponseMessage reply{.status = 1, .eventId = event, .progress = 17};
  reply.teamInfo = wire::TeamInfo{.name = "Cats"};
  reply.teamMembers = {{.nick = "Me", .Id = me}, {.nick = "You", .Id = you}};
  reply.chestMembers = {{.id = me, .progress = 5}, {.id = formerMember, .progress = 5}};
  // Returns the rows of the team, which has the negative id of the event, and of its members.
  const auto stored = [&] {
    return Data.Database.ExecuteQuery(
        "select userId, nickName, lastStarCount, currentStarCount, status from TeamChest order by userId");
  };
  chest.UpdateAllFromBackend(reply);
  EXPECT_EQ(stored(), (DataTable{{-event, "Cats", 17, 17, 1}, {me, "Me", 5, 5, 0}, {you, "You", 0, 0, 0}}));
  chest.IncrementUserStarCount(me, event, 3);
  EXPECT_EQ(stored(),
            (DataTable{{-event, "Cats", 17, 17 + 3, 1}, {me, "Me", 5, 5 + 3, 0}, {you, "You", 0, 0, 0}}));
  reply.progress = 21;
  chest.UpdateAllFromBackend(reply);
  EXPECT_EQ(chest.GetTeamChestEntity(event)->LastStarCount, 17);
  EXPECT_EQ(chest.GetTeamChestEntity(event)->CurrentStarCount, 21);
  EXPECT_EQ(chest.GetTeamChestMembers(event).size(), 2u);
  chest.UpdateLastStarCountsWithCurrentOnes();
  EXPECT_EQ(chest.GetTeamChestEntity(event)->LastStarCount, 21);
  EXPECT_FALSE(chest.GetTeamChestEntity(event + 1));
}

}  // namespace
}  // namespace game
