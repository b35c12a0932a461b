// One line of the team's chat: what somebody said, or what happened in the team.
#pragma once

#include <cstdint>
#include <string>

#include "engine/enum_names.h"
#include "engine/value.h"
#include "social/life_request.h"
#include "social/social_user.h"

namespace game {

enum class ChatMessageType {
  Unknown,
  UserMessage,   // a player said it
  LeftRoom,      // a member left the team
  JoinRoom,      // a member is here for the first time
  Disconnected,  // a member went offline
  HelpAsked,     // a member asks for lives
  HelpedToUser,  // somebody gave him one
  Connected,     // a member came online
  AcceptedToTeam,
  NewManagerAssignedToTeam,
  UserIsKicked
};
engine::ValueNames EnumNames(ChatMessageType);

struct ChatMessage {
  ChatMessage() = default;
  // Throws RecordError for nonsense; see ReadRecord.
  explicit ChatMessage(const engine::Value& map);

  std::string Id;
  std::string Dependant;  // the line that this one belongs to
  int64_t FromId = 0;     // who said it
  std::string FromName;
  int64_t ReceivedDate = 0;  // UTC seconds; 0 when unknown
  ChatMessageType Type = ChatMessageType::Unknown;
  // What is shown, in the player's language where the game says it. Names and words are those of other
  // people: show them with the setter that knows no markup. Empty for lives and a new leader.
  std::string Message;
  SocialUser EffectedSocialUser;  // whom it is about, when somebody comes or goes
  game::LifeRequest LifeRequest;  // for HelpAsked and HelpedToUser
  int64_t HelperId = 0;           // who gave the life, or the new leader

  // How long ago that was, in the player's language ("2 h 5 m ago"); empty when it isn't known.
  std::string DateAsAgoText() const;
};

}  // namespace game
