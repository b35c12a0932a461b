// What is said and happens in the player's team.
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
  // Takes its events from a new connection.
  void Listen(engine::SocketIo& socket);

  // Sends a line as it stands; SocialHelper::SendChatMessage cleans it first. It is shown when the server
  // tells it to everybody.
  void RequestSendMessage(const std::string& text);
  // The player has joined a team, for the first time or anew. What was written to this team while the
  // connection was broken, maybe without anybody noticing, is sent now, unless the history has it. Levels may
  // have been played in between.
  void SendUnheard(const JoinData& joined);

 private:
  void Heard(const ChatMessage& line);
  void OnMessage(const engine::Value& arguments);
  void ApplyToTeam(const ChatMessage& message);
  void CountHelp(const ChatMessage& message);
};

}  // namespace game
