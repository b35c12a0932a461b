#include "social/social_chat_module.h"

#include <algorithm>
#include <deque>
#include <set>
#include <utility>

#include "data/user_id_helper.h"
#include "engine/per_run.h"
#include "engine/socket_io.h"
#include "shell/log_manager.h"
#include "shell/tessary_date_time.h"
#include "social/chat_tab.h"
#include "social/social_commands.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

// What the player has said, while the map and the session come and go.
struct Said {
  std::pair<int64_t, int64_t> Member;  // the player and the team that this is about:
  std::deque<std::string> Unheard;     // lines that the server hasn't told to everybody yet, the oldest first
  std::set<std::string> Heard;         // the ids of the player's others
};
engine::PerRun<Said> said;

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
  said->Unheard.push_back(text);
  _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

void SocialChatModule::SendUnheard(const JoinData& joined) {
  const std::pair member(UserIdHelper::Instance()->UserId, joined.CurrentTeam.Id);
  if (std::exchange(said->Member, member) != member) {
    said->Unheard.clear();
    said->Heard.clear();
  }
  for (auto line = joined.Messages.rbegin(); line != joined.Messages.rend(); ++line) Heard(*line);
  for (const std::string& text : said->Unheard) _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

// Lines are told in the order in which they were sent: one that was passed over isn't wanted, and one with
// other words is the oldest, as the server has changed it.
void SocialChatModule::Heard(const ChatMessage& line) {
  if (line.Type != ChatMessageType::UserMessage || line.FromId != UserIdHelper::Instance()->UserId) return;
  if (!said->Heard.insert(line.Id).second) return;
  if (said->Unheard.empty()) return;
  const auto sent = std::ranges::find(said->Unheard, line.Message);
  said->Unheard.erase(said->Unheard.begin(),
                      (sent == said->Unheard.end() ? said->Unheard.begin() : sent) + 1);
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
  if (ChatTab* chat = ChatTab::Instance()) chat->AddMessage(std::move(*message));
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
  const auto known = team.Helps.find(request.FromId);
  if (known != team.Helps.end() && known->second.MsgId == request.MsgId &&
      known->second.HelpsCount >= request.HelpsCount)
    return;  // it was told before
  if (const auto helper = team.Members.find(message.HelperId); helper != team.Members.end())
    CountOne(helper->second.HelpWeek, helper->second.HelpCount);
  CountOne(team.HelpWeek, team.HelpsCount);
  team.Helps.insert_or_assign(request.FromId, request);
}

}  // namespace game
