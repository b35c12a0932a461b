// Commands that set the player's nickname on the game server.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/nickname_messages.h"

namespace game {

// Both commands pass 0 to `onComplete` if the player now has the nickname, and any other number if not.

// Sets the player's first nickname.
class CreateSocialUserCommand
    : public CommandOf<wire::MessageTypes::CREATE_SOCIAL_USER_MSG, wire::CreateSocialUserMessage,
                       wire::CreateSocialUserResponseMessage> {
 public:
  CreateSocialUserCommand(std::string nickname, Callback<int> onComplete)
      : _nickname(std::move(nickname)), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.nickname = _nickname; }
  void PerformSuccessOperation(Reply& reply) override { _onComplete(reply.error); }
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(1); }

  std::string _nickname;
  Callback<int> _onComplete;
};

// Changes the nickname. Each player can do this only once. Any result except NotNow uses up this chance.
class ChangeNicknameCommand
    : public CommandOf<wire::MessageTypes::CHANGE_NICKNAME_MSG, wire::ChangeNicknameMessage,
                       wire::ChangeNicknameResponseMessage> {
 public:
  ChangeNicknameCommand(std::string nickname, Callback<int> onComplete)
      : _nickname(std::move(nickname)), _onComplete(std::move(onComplete)) {}

  static constexpr int NotNow = 2;  // the player may try again

 private:
  void Fill(Message& message) override { message.nickname = _nickname; }
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(NotNow); }

  std::string _nickname;
  Callback<int> _onComplete;
};

}  // namespace game
