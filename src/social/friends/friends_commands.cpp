#include "social/friends/friends_commands.h"

#include "data/facebook_leaderboard_dao.h"
#include "shell/log_manager.h"
#include "social/friends/facebook_friends_helper.h"

namespace game {

GetFriendsScoresCommand::GetFriendsScoresCommand(int levelNo, const std::vector<FacebookFriend>& friends,
                                                 Callback<bool> onComplete)
    : _levelNo(levelNo), _onComplete(std::move(onComplete)) {
  for (const FacebookFriend& person : friends) _friends.push_back(person.Id);
}

void GetFriendsScoresCommand::Fill(Message& message) {
  message.levelNo = _levelNo;
  message.friends = _friends;
}

void GetFriendsScoresCommand::PerformSuccessOperation(Reply& reply) {
  LogManager::Debug(LogTags::GetFriendsScoresReply, "Score of {0} friend retrieved for level {1}",
                    reply.scores.size(), _levelNo);
  FacebookFriendsHelper::AddScores(_levelNo, std::move(reply.scores));
  _onComplete(true);
}

void GetFacebookLeaderboardCommand::PerformSuccessOperation(Reply& reply) {
  FacebookLeaderboardDAO::Instance()->UpdateFromBackend(reply);
  _onComplete(true);
}

}  // namespace game
