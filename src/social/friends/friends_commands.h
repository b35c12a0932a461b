// Requests to the game server about the player's friends.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "backend/command.h"
#include "social/friends/facebook_friend.h"
#include "wire/leaderboard_messages.h"

namespace game {

// Requests the friends' scores in a level and stores them in FacebookFriendsHelper.
class GetFriendsScoresCommand
    : public CommandOf<wire::MessageTypes::GET_FRIENDS_SCORES_MSG, wire::GetFriendsScoresMessage,
                       wire::GetFriendsScoresResponseMessage> {
 public:
  GetFriendsScoresCommand(int levelNo, const std::vector<FacebookFriend>& friends, Callback<bool> onComplete);

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  int _levelNo;
  std::vector<std::string> _friends;
  Callback<bool> _onComplete;
};

// Requests the friends' progress, and updates the friends' leaderboard.
class GetFacebookLeaderboardCommand
    : public CommandOf<wire::MessageTypes::GET_FACEBOOK_LEADERBOARD_MSG, wire::GetFacebookLeaderboardMessage,
                       wire::GetFacebookLeaderboardResponseMessage> {
 public:
  GetFacebookLeaderboardCommand(std::vector<std::string> facebookIdList, Callback<bool> onComplete)
      : _facebookIdList(std::move(facebookIdList)), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.facebookIdList = _facebookIdList; }
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(false); }

  std::vector<std::string> _facebookIdList;
  Callback<bool> _onComplete;
};

}  // namespace game
