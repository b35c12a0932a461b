// Sends and receives the chat messages of the player's team, and receives events about its members.
#pragma once

#include <cstdint>
#include <string>

#include "social/base_module.h"
#include "social/chat_message.h"
#include "social/join_data.h"

namespace game {

class SocialChatModule : public BaseModule {
 public:
  explicit SocialChatModule(SocialSession& session) : BaseModule(session) {}
  // Subscribes to the events of a new connection.
  void RegisterHandlers(engine::SocketIo& socket);

  // Sends a message as it is. Called by SocialHelper::SendChatMessage, which has already removed the markup.
  // The message appears in the chat when the server sends it to the whole team.
  void RequestSendMessage(const std::string& text);
  // Called when the player has joined or rejoined a team. Resends the player's messages that were lost with
  // the connection. Messages in the team's history have arrived, so they aren't sent again.
  void ResendUnconfirmed(const JoinData& joined);

 private:
  void ConfirmSent(const ChatMessage& line);
  void OnMessage(const engine::Value& arguments);
  void ApplyToTeam(const ChatMessage& message);
  void CountHelp(const ChatMessage& message);
};

}  // namespace game
