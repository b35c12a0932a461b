#include "social/social_chat_module.h"

#include <algorithm>
#include <deque>
#include <set>
#include <utility>

#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "engine/per_run.h"
#include "engine/socket_io.h"
#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/social_commands.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

// Messages that the player has sent. They are kept when the map closes, although the session ends then.
struct SentMessages {
  // Ids of the player and the team to which the messages belong.
  std::pair<int64_t, int64_t> PlayerAndTeam;
  // Messages that the server hasn't sent to the team yet, the oldest first.
  std::deque<std::string> Unconfirmed;
  // Ids of the player's messages that the server has sent to the team.
  std::set<std::string> ConfirmedIds;
};
engine::PerRun<SentMessages> sentMessages;

// Adds 1 to the number of lives given in a week. `week`: the week to which `count` belongs. If that week is
// over, the count restarts.
void IncrementWeekly(int64_t& week, int64_t& count) {
  const int64_t now = TessaryDateTime::GetServerWeek();
  if (week < now) count = 0;
  week = std::max(week, now);
  ++count;
}

}  // namespace

void SocialChatModule::RegisterHandlers(engine::SocketIo& socket) {
  socket.On(SocialCommands::DoShowMessage, [this](auto& arguments) { OnMessage(arguments); });
}

// --- Sending ---

// Sends a message. If the game is still rejoining the team, the message is only stored, and ResendUnconfirmed
// sends it later.
void SocialChatModule::RequestSendMessage(const std::string& text) {
  sentMessages->Unconfirmed.push_back(text);
  if (_socialSession.JoinedTeam) _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

void SocialChatModule::ResendUnconfirmed(const JoinData& joined) {
  const std::pair member(UserIdHelper::Instance()->UserId, joined.CurrentTeam.Id);
  if (std::exchange(sentMessages->PlayerAndTeam, member) != member) {
    sentMessages->Unconfirmed.clear();
    sentMessages->ConfirmedIds.clear();
  }
  // The history starts with the newest line, but messages are confirmed in the order in which they were sent.
  for (auto line = joined.Messages.rbegin(); line != joined.Messages.rend(); ++line) ConfirmSent(*line);
  for (const std::string& text : sentMessages->Unconfirmed)
    _socialSession.Emit(SocialCommands::RequestMsg, {text});
}

// Called for each line that the server has sent to the team. If it is the player's own message, removes it
// from `Unconfirmed`. Also removes all older messages, because the server must have rejected them. If
// `Unconfirmed` doesn't contain the text, the server has probably changed it, so the oldest message is
// removed.
void SocialChatModule::ConfirmSent(const ChatMessage& line) {
  if (line.Type != ChatMessageType::UserMessage || line.FromId != UserIdHelper::Instance()->UserId) return;
  if (!sentMessages->ConfirmedIds.insert(line.Id).second) return;
  std::deque<std::string>& unconfirmed = sentMessages->Unconfirmed;
  if (unconfirmed.empty()) return;
  auto confirmed = std::ranges::find(unconfirmed, line.Message);
  if (confirmed == unconfirmed.end()) confirmed = unconfirmed.begin();
  unconfirmed.erase(unconfirmed.begin(), confirmed + 1);
}

// --- Receiving ---

void SocialChatModule::OnMessage(const engine::Value& arguments) {
  auto message = ReadRecord<ChatMessage>(arguments[0]);
  if (!message) return;
  if (message->Type == ChatMessageType::Unknown)
    return LogManager::Warning(LogTags::SocialChatModule, "Unknown message type: {0}", message->Type);
  ConfirmSent(*message);
  ApplyToTeam(*message);
  if (message->Type == ChatMessageType::NewManagerAssignedToTeam) return;  // only shown in the history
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
      if (message.LifeRequest.FromId == UserIdHelper::Instance()->UserId)
        _socialSession.CurrentSocialHelper.RequestInbox();  // the life is for the player
      return CountHelp(message);
    case ChatMessageType::NewManagerAssignedToTeam:
      return _socialSession.ChangeManager(message.HelperId);
    default:
      return;
  }
}

// Called when a member has given a life. Adds it to the weekly totals of that member and of the team.
void SocialChatModule::CountHelp(const ChatMessage& message) {
  const LifeRequest& request = message.LifeRequest;
  if (!_socialSession.JoinedTeam) return;
  Team& team = *_socialSession.JoinedTeam;
  const auto stored = team.Helps.find(request.FromId);
  const bool isCounted = stored != team.Helps.end() && stored->second.MsgId == request.MsgId &&
                         stored->second.HelpsCount >= request.HelpsCount;
  if (isCounted) return;
  if (const auto helper = team.Members.find(message.HelperId); helper != team.Members.end())
    IncrementWeekly(helper->second.HelpWeek, helper->second.HelpCount);
  IncrementWeekly(team.HelpWeek, team.HelpsCount);
  team.Helps.insert_or_assign(request.FromId, request);
}

}  // namespace game
