// What is said and happens in the player's team.
#pragma once

#include <string>

#include "social/base_module.h"
#include "social/chat_message.h"

namespace game {

class SocialChatModule : public BaseModule {
 public:
  explicit SocialChatModule(SocialSession& session) : BaseModule(session) {}
  // Takes its events from a new connection.
  void Listen(engine::SocketIo& socket);

  // Sends a line as it stands; SocialHelper::SendChatMessage cleans it first. It is shown when the server
  // tells it to everybody.
  void RequestSendMessage(const std::string& text);

 private:
  void OnMessage(const engine::Value& arguments);
  void ApplyToTeam(const ChatMessage& message);
  void CountHelp(const ChatMessage& message);
};

}  // namespace game
