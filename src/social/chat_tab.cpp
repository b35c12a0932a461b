#include "social/chat_tab.h"

#include <algorithm>
#include <set>
#include <utility>

#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/texts.h"
#include "engine/utf8.h"
#include "map/ask_life_notification_icon.h"
#include "map/chat_help_notification_icon.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/object_pool.h"
#include "shell/task.h"
#include "social/bad_word_filter.h"
#include "social/emoji_helper.h"
#include "social/page/ask_life_button.h"
#include "social/page/help_entry.h"
#include "social/page/joined_container.h"
#include "social/page/teams_page.h"
#include "social/page/write_line.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<ChatTab> registered{"ChatTab"};

constexpr int MaxMessageLength = 512;
// Number of messages that a long chat keeps, and number of older messages that are removed in one batch.
constexpr size_t MaxMessages = 1000, RemovalBatchSize = 100;

bool IsOwn(const ChatMessage& message) { return message.FromId == UserIdHelper::Instance()->UserId; }

// Returns the visible text of a message, or an empty string if there is nothing to show.
std::string TextOf(const ChatMessage& message) {
  switch (message.Type) {
    case ChatMessageType::UserMessage: {
      std::string text = BadWordFilter::GetFilter().ReplaceWordsWithCharacters(
          EmojiHelper::ParseEmojis(message.Message), '*', UserSettings::Instance()->GetLanguage());
      text.pop_back();  // the filter always appends a space
      return text;
    }
    case ChatMessageType::NewManagerAssignedToTeam: {
      const std::string leader = JoinedContainer::NickOf(message.HelperId);
      return leader.empty() ? leader : engine::Format(engine::Term("Social_NewLeader"), leader);
    }
    default:
      return message.Message;
  }
}

}  // namespace

void ChatTab::Describe(engine::Fields& fields) {
  fields("MineBubblePrefab", MineBubblePrefab);
  fields("OtherFriendBubblePrefab", OtherFriendBubblePrefab);
  fields("LifeRequestPrefab", LifeRequestPrefab);
  fields("ChatSystemMessagePrefab", ChatSystemMessagePrefab);
  fields("RequestToJoinPrefab", RequestToJoinPrefab);
  fields("TeamActionPrefab", TeamActionPrefab);
  fields("CurrentScrollController", CurrentScrollController);
  fields("AskLife", AskLife);
  fields("WriteLine", WriteLine);
  fields.Action("OpenChatKeyboard", [this] { OpenChatKeyboard(); });
}

void ChatTab::OnCreated() {
  constexpr int RowsInPool = 10;
  for (const engine::Template* rowTemplate : {MineBubblePrefab, OtherFriendBubblePrefab, LifeRequestPrefab,
                                              ChatSystemMessagePrefab, RequestToJoinPrefab, TeamActionPrefab})
    ObjectPool::Current().CreatePool(*rowTemplate, RowsInPool);
  CurrentScrollController->FillText = [this](ChatRow& row) {
    row.Text = TextOf(*row.Message);
    const bool isRequest = row.RowTemplate == LifeRequestPrefab || row.RowTemplate == RequestToJoinPrefab;
    return isRequest || !row.Text.empty();  // requests have no text
  };
}

void ChatTab::Activate() {
  TabPage::Activate();
  ScrollToBottom();
}

void ChatTab::ResetView() {
  WriteLine->Close();
  ScrollToBottom();
}

void ChatTab::OnPause(bool paused) {
  if (!paused && JoinedContainer::OwnTeam())
    SocialHelper::Instance()->CurrentSession->TeamModule.RequestMyLifeRequests();
}

void ChatTab::OpenChatKeyboard() {
  if (UserSettings::Instance()->IsChatEnabled()) return WriteLine->Open();
  ToastManager::ShowTerm("ChatDisabledInfoMessage");
}

void ChatTab::ScrollToBottom() { CurrentScrollController->ScrollToBottom(); }

void ChatTab::SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs) {
  AskLife->SetAskLifeTime(serverTimeMs, endTimeMs);
}

// --- Messages ---

// Returns the template for the message's row, or null if the chat doesn't show the message.
const engine::Template* ChatTab::RowTemplate(const ChatMessage& message) const {
  const bool isChatEnabled = UserSettings::Instance()->IsChatEnabled();
  switch (message.Type) {
    case ChatMessageType::UserMessage:
      if (!isChatEnabled) return nullptr;
      return IsOwn(message) ? MineBubblePrefab : OtherFriendBubblePrefab;
    case ChatMessageType::HelpAsked:
    case ChatMessageType::HelpedToUser:
      return LifeRequestPrefab;
    case ChatMessageType::LeftRoom:
    case ChatMessageType::JoinRoom:
    case ChatMessageType::AcceptedToTeam:
    case ChatMessageType::UserIsKicked:
      return TeamActionPrefab;
    case ChatMessageType::Connected:
    case ChatMessageType::Disconnected:
      return nullptr;
    default:
      return isChatEnabled ? ChatSystemMessagePrefab : nullptr;
  }
}

void ChatTab::ShowHistory(const std::vector<ChatMessage>& lines) {
  _chatMessages.clear();  // the history includes messages received since the player joined
  for (size_t left = std::min(lines.size(), MaxMessages); left > 0; --left) StoreMessage(lines[left - 1]);
  RefreshChatMessages();
}

void ChatTab::AddMessage(ChatMessage message) {
  if (!StoreMessage(std::move(message))) return;
  Show(Message(_chatMessages.back()), false);
  RemoveOldMessages();
}

// Stores a message. Returns false if it was stored before. Messages about lives are always stored, because a
// message with a known id may contain a newer state of the request.
bool ChatTab::StoreMessage(ChatMessage message) {
  const bool isAboutLives =
      message.Type == ChatMessageType::HelpAsked || message.Type == ChatMessageType::HelpedToUser;
  const auto isSame = [&](const Message& stored) { return !stored->Id.empty() && stored->Id == message.Id; };
  if (!isAboutLives && std::ranges::any_of(_chatMessages, isSame)) return false;
  message.Message = engine::TruncateText(message.Message, MaxMessageLength);
  _chatMessages.push_back(std::make_shared<ChatMessage>(std::move(message)));
  return true;
}

// Adds a row for the message, unless the message only updates another row or isn't shown in the chat.
void ChatTab::Show(const Message& message, bool isInitialMessage) {
  RemoveObsoleteRequests(*message);
  if (message->Type == ChatMessageType::HelpedToUser && UpdateHelp(message)) return;
  const engine::Template* rowTemplate = RowTemplate(*message);
  if (!rowTemplate) return;
  const auto row = std::make_shared<ChatRow>(ChatRow{.RowTemplate = rowTemplate, .Message = message});
  if (rowTemplate == LifeRequestPrefab) ReplaceLifeRequest(row);
  CurrentScrollController->AddContent(row, isInitialMessage);
  if (isInitialMessage) return;
  UpdateHelpNotification();
  if (IsOwn(*message)) ScrollToBottom();
}

// Removes the life request of a member who has left the team, and the join request of a new member.
void ChatTab::RemoveObsoleteRequests(const ChatMessage& message) {
  const int64_t userId = message.EffectedSocialUser.Id;
  if (message.Type == ChatMessageType::LeftRoom || message.Type == ChatMessageType::UserIsKicked)
    ApplyUserLeft(userId);
  if (message.Type == ChatMessageType::JoinRoom || message.Type == ChatMessageType::AcceptedToTeam)
    RemoveRequest(userId);
}

// Removes the oldest messages of a long chat, so that it doesn't use more and more memory.
void ChatTab::RemoveOldMessages() {
  if (_chatMessages.size() < MaxMessages + RemovalBatchSize) return;
  const auto end = _chatMessages.begin() + RemovalBatchSize;
  const std::set<Message> old(_chatMessages.begin(), end);
  _chatMessages.erase(_chatMessages.begin(), end);
  const auto isOld = [&old](const auto& entry) { return old.contains(entry.second->Message); };
  std::erase_if(_helps, isOld);
  std::erase_if(_helpsByFromId, isOld);
  CurrentScrollController->RemoveOldest([&old](const ChatRow& row) { return old.contains(row.Message); });
}

void ChatTab::ClearAll(bool clearChatList) {
  if (clearChatList) _chatMessages.clear();
  _helps.clear();
  _helpsByFromId.clear();
  _joinRequests.clear();
  CurrentScrollController->RemoveAllItems();
  UpdateHelpNotification();
}

void ChatTab::RefreshChatMessages() {
  // Copies, because ClearAll removes the join requests, and Show removes messages about lives.
  const std::vector<Message> messages = _chatMessages;
  const std::map<int64_t, Row> joinRequests = _joinRequests;
  constexpr bool clearChatList = false, isInitialMessage = true;
  ClearAll(clearChatList);
  for (const Message& message : messages) Show(message, isInitialMessage);
  for (const auto& [userId, row] : joinRequests) {
    _joinRequests[userId] = row;
    CurrentScrollController->AddContent(row, isInitialMessage);
  }
  UpdateHelpNotification();
}

// --- Lives ---

// Updates the row of a request after somebody has given a life. Returns false if there is no such row.
bool ChatTab::UpdateHelp(const Message& message) {
  const auto help = _helps.find(message->Dependant);
  if (help == _helps.end()) return false;
  const Row row = help->second;
  row->Message->LifeRequest = message->LifeRequest;
  CurrentScrollController->Update(row);
  std::erase(_chatMessages, message);  // its content is now part of the request
  if (row->Message->LifeRequest.IsCompleted()) StartTask(RemoveLater(*this, row));
  UpdateHelpNotification();
  return true;
}

engine::Routine ChatTab::RemoveLater(engine::Ref<ChatTab> tab, Row row) {
  co_await engine::Seconds(Constants::OneSecond);
  if (tab) tab->RemoveLifeRequest(row);
}

// Stores the row of a request for lives, and removes an older one from the same player. If the stored one is
// newer, both rows stay, and _helpsByFromId refers to the one added last.
void ChatTab::ReplaceLifeRequest(const Row& row) {
  const LifeRequest& request = row->Message->LifeRequest;
  _helps[row->Message->Id] = row;
  const auto previous = _helpsByFromId.find(request.FromId);
  if (previous != _helpsByFromId.end() &&
      request.MsgOrder() >= previous->second->Message->LifeRequest.MsgOrder())
    RemoveLifeRequest(previous->second);
  _helpsByFromId[request.FromId] = row;
  if (request.IsCompleted()) StartTask(RemoveLater(*this, row));
}

void ChatTab::RemoveLifeRequest(Row row) {
  const auto isRow = [&row](const auto& entry) { return entry.second == row; };
  std::erase(_chatMessages, row->Message);
  CurrentScrollController->RemoveContent(row);
  std::erase_if(_helps, isRow);
  std::erase_if(_helpsByFromId, isRow);
  UpdateHelpNotification();
}

void ChatTab::ApplyUserLeft(int64_t userId) {
  const auto help = _helpsByFromId.find(userId);
  if (help != _helpsByFromId.end()) RemoveLifeRequest(help->second);
}

// Returns the number of teammates whom the player can still help.
int ChatTab::CountOpenLifeRequests() const {
  if (!JoinedContainer::OwnTeam()) return 0;
  return int(std::ranges::count_if(_helpsByFromId,
                                   [](const auto& entry) { return HelpEntry::CanBeHelped(*entry.second); }));
}

void ChatTab::UpdateHelpNotification() {
  const bool isTeamShown = SocialHelper::Instance()->State() == SocialState::JoinedToTeam;
  const bool canAsk = isTeamShown && AskLife->CanAsk();
  const int openRequests = CountOpenLifeRequests();
  const TeamsPage& page = *TeamsPage::Instance();
  page.CurrentAskLifeNotificationIcon->UpdateCount(canAsk ? 1 : 0);
  page.CurrentChatHelpNotificationIcon->UpdateCount(openRequests);
  // Only one badge is visible at a time. The one for asking for lives takes precedence.
  page.CurrentChatHelpNotificationIcon->Host().SetActive(openRequests > 0 && !canAsk);
}

// --- Join requests ---

void ChatTab::AddJoinRequests(const std::vector<JoinRequest>& requests) {
  LogManager::Debug(LogTags::ChatTab, " Requests waiting: {0}", requests.size());
  for (const JoinRequest& request : requests) AddJoinRequest(request, true);
}

void ChatTab::AddJoinRequest(const JoinRequest& request, bool playAnimation) {
  if (_joinRequests.contains(request.Id))
    return LogManager::Error(LogTags::ChatTab, "Two join request should not exists from same user!");
  ChatMessage message;
  message.FromId = request.Id;
  message.FromName = request.Nick;
  const auto row = std::make_shared<ChatRow>(ChatRow{
      .RowTemplate = RequestToJoinPrefab, .Message = std::make_shared<ChatMessage>(std::move(message))});
  _joinRequests[request.Id] = row;
  CurrentScrollController->AddContent(row, !playAnimation);
}

void ChatTab::RemoveRequest(int64_t userId) {
  if (const auto request = _joinRequests.extract(userId))
    CurrentScrollController->RemoveContent(request.mapped());
}

}  // namespace game
