// A line of the team chat: a message from a player, or an event in the team.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/enum_names.h"
#include "engine/value.h"
#include "social/life_request.h"
#include "social/social_user.h"

namespace game {

// In the order of the server's numbers, which start with 0 for UserMessage.
enum class ChatMessageType {
  Unknown,
  UserMessage,   // a message written by a player
  LeftRoom,      // a member left the team
  JoinRoom,      // a player joined the team
  Disconnected,  // a member went offline
  HelpAsked,     // a member asks for lives
  HelpedToUser,  // a member gave a life
  Connected,     // a member came online
  AcceptedToTeam,
  NewManagerAssignedToTeam,
  UserIsKicked
};
engine::ValueNames EnumNames(ChatMessageType);

struct ChatMessage {
  ChatMessage() = default;
  // Throws RecordError if the data is invalid; see ReadRecord.
  explicit ChatMessage(const engine::Value& map);

  std::string Id;
  std::string Dependant;  // id of the line that this one refers to
  int64_t FromId = 0;     // the sender
  std::string FromName;
  int64_t ReceivedDate = 0;  // UTC seconds; 0 when unknown
  ChatMessageType Type = ChatMessageType::Unknown;
  // Text to show. Texts from the game are already translated. Names and messages come from other players, so
  // show them with Label::SetPlain, which ignores markup. Empty for lines about lives or a new leader.
  std::string Message;
  SocialUser EffectedSocialUser;  // the player who joined, left, was kicked, or went online or offline
  game::LifeRequest LifeRequest;  // for HelpAsked and HelpedToUser
  int64_t HelperId = 0;           // the player who gave the life, or the new leader

  // Returns the age of the line in the player's language ("2 h 5 m ago"), or an empty string if it is
  // unknown.
  std::string DateAsAgoText() const;

 private:
  void ReadContent(const engine::Value& map);
  void ReadUserEvent(const engine::Value& user, std::string_view term);
};

}  // namespace game
