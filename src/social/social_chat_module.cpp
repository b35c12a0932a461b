#include "social/social_chat_module.h"

#include <algorithm>
#include <utility>

#include "data/user_id_helper.h"
#include "engine/socket_io.h"
#include "shell/log_manager.h"
#include "shell/tessary_date_time.h"
#include "social/chat_tab.h"
#include "social/social_commands.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

// One more life that was given. The first one of a week begins to count anew.
void CountOne(int64_t& week, int64_t& count) {
  const int64_t now = TessaryDateTime::GetServerWeek();
  if (week < now) count = 0;
  week = std::max(week, now);
  ++count;
}

}  // namespace

void SocialChatModule::Listen(engine::SocketIo& socket) {
  socket.On(SocialCommands::DoShowMessage, [this](auto& arguments) { OnMessage(arguments); });
}

// --- What the player says ---

void SocialChatModule::RequestSendMessage(const std::string& text) {
  _unheard.push_back(text);
  _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

void SocialChatModule::SendUnheard(const JoinData& joined) {
  const std::pair member(UserIdHelper::Instance()->UserId, joined.CurrentTeam.Id);
  if (std::exchange(_member, member) != member) {
    _unheard.clear();
    _heard.clear();
  }
  for (auto line = joined.Messages.rbegin(); line != joined.Messages.rend(); ++line) Heard(*line);
  for (const std::string& text : _unheard) _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

// Lines are told in the order in which they were sent: one that was passed over isn't wanted, and one with
// other words is the oldest, as the server has changed it.
void SocialChatModule::Heard(const ChatMessage& line) {
  if (line.Type != ChatMessageType::UserMessage || line.FromId != UserIdHelper::Instance()->UserId) return;
  if (!_heard.insert(line.Id).second) return;
  if (_unheard.empty()) return;
  const auto sent = std::ranges::find(_unheard, line.Message);
  _unheard.erase(_unheard.begin(), (sent == _unheard.end() ? _unheard.begin() : sent) + 1);
}

// --- What the team hears ---

void SocialChatModule::OnMessage(const engine::Value& arguments) {
  auto message = ReadRecord<ChatMessage>(arguments[0]);
  if (!message) return;
  if (message->Type == ChatMessageType::Unknown)
    return LogManager::Warning(LogTags::SocialChatModule, "Unknown message type: {0}", message->Type);
  Heard(*message);
  ApplyToTeam(*message);
  if (message->Type == ChatMessageType::NewManagerAssignedToTeam) return;
  if (ChatTab* chat = ChatTab::Instance()) chat->AddMessage(std::move(*message), false);
}

void SocialChatModule::ApplyToTeam(const ChatMessage& message) {
  const SocialUser& user = message.EffectedSocialUser;
  switch (message.Type) {
    case ChatMessageType::JoinRoom:
    case ChatMessageType::Connected:
      _socialSession.AddUserToTeam(user);
      return _socialSession.AddOnlineUser(user);
    case ChatMessageType::AcceptedToTeam:
      return _socialSession.AddUserToTeam(user);
    case ChatMessageType::LeftRoom:
    case ChatMessageType::UserIsKicked:
      _socialSession.RemoveUserFromTeam(user.Id);
      return _socialSession.RemoveOnlineUser(user.Id);
    case ChatMessageType::Disconnected:
      return _socialSession.RemoveOnlineUser(user.Id);
    case ChatMessageType::HelpedToUser:
      return CountHelp(message);
    case ChatMessageType::NewManagerAssignedToTeam:
      return _socialSession.ChangeManager(message.HelperId);
    default:
      return;
  }
}

// A life for the player waits at the server then.
void SocialChatModule::CountHelp(const ChatMessage& message) {
  const LifeRequest& request = message.LifeRequest;
  if (request.FromId == UserIdHelper::Instance()->UserId) _socialSession.CurrentSocialHelper.RequestInbox();
  if (!_socialSession.JoinedTeam) return;
  Team& team = *_socialSession.JoinedTeam;
  if (const auto helper = team.Members.find(message.HelperId); helper != team.Members.end())
    CountOne(helper->second.HelpWeek, helper->second.HelpCount);
  CountOne(team.HelpWeek, team.HelpsCount);
  team.Helps.insert_or_assign(request.FromId, request);
}

}  // namespace game
