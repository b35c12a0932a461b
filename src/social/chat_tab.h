// Tab with the chat of the player's team, its requests for lives and its join requests.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/per_run.h"
#include "map/tab_page.h"
#include "social/chat_message.h"
#include "social/page/chat_scroll_controller.h"
#include "social/team_member.h"

namespace game {

class AskLifeButton;
class WriteLine;

class ChatTab : public TabPage, public engine::SingleInstance<ChatTab> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void Activate() override;
  void ResetView() override;
  void OnPause(bool paused) override;

  void OpenChatKeyboard();
  // Updates the badge on the button of the team page. It shows either that the player can ask for lives, or
  // how many teammates they can help.
  void UpdateHelpNotification();
  // Rebuilds the list after the player has switched the chat on or off.
  void RefreshChatMessages();

  // --- Content of the chat ---

  // Replaces all messages with the chat history, which starts with the newest line.
  void ShowHistory(const std::vector<ChatMessage>& lines);
  // Appends a message, unless the chat already contains it. If the message reports that a member has given a
  // life, updates the row with the request for lives instead.
  void AddMessage(ChatMessage message);
  // Removes all rows. `clearChatList`: also deletes the stored messages.
  void ClearAll(bool clearChatList);
  void ScrollToBottom();
  // Starts the countdown until the player may ask for lives again. `serverTimeMs`: the current time.
  // `endTimeMs`: the end of the countdown. Both are in milliseconds, by the server's clock.
  void SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs);
  // Add or remove rows for players who have asked to join the team.
  void AddJoinRequest(const JoinRequest& request, bool playAnimation);
  void AddJoinRequests(const std::vector<JoinRequest>& requests);
  void RemoveRequest(int64_t userId);

  const engine::Template *MineBubblePrefab = nullptr, *OtherFriendBubblePrefab = nullptr,
                         *LifeRequestPrefab = nullptr, *ChatSystemMessagePrefab = nullptr,
                         *RequestToJoinPrefab = nullptr, *TeamActionPrefab = nullptr;
  engine::Link<ChatScrollController> CurrentScrollController;
  engine::Link<AskLifeButton> AskLife;
  engine::Link<game::WriteLine> WriteLine;

 private:
  using Row = ChatScrollController::Row;
  using Message = std::shared_ptr<ChatMessage>;

  const engine::Template* RowTemplate(const ChatMessage& message) const;
  bool StoreMessage(ChatMessage message);
  void Show(const Message& message, bool isInitialMessage);
  void RemoveObsoleteRequests(const ChatMessage& message);
  bool UpdateHelp(const Message& message);
  void ReplaceLifeRequest(const Row& row);
  void ApplyUserLeft(int64_t userId);
  void RemoveLifeRequest(Row row);
  int CountOpenLifeRequests() const;
  static engine::Routine RemoveLater(engine::Ref<ChatTab> tab, Row row);
  void RemoveOldMessages();

  std::vector<Message> _chatMessages;     // in order of arrival, including hidden ones
  std::map<std::string, Row> _helps;      // requests for lives, by the id of their line
  std::map<int64_t, Row> _helpsByFromId;  // requests for lives, by player
  std::map<int64_t, Row> _joinRequests;   // by player
};

}  // namespace game
