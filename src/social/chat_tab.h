// The messages of the player's team.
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
  void Leave() override;
  void OnPause(bool paused) override;

  void OpenChatKeyboard();
  // On the button of the page: that the player can ask for lives, or how many team mates he could give one.
  void UpdateHelpNotification();
  // Shows all messages anew: others may be allowed now.
  void RefreshChatMessages();

  // --- What the connection tells ---

  // What was said before the player came, the newest first.
  void ShowHistory(const std::vector<ChatMessage>& lines);
  // One more line, at the lower end. One that is there already changes nothing.
  void AddMessage(ChatMessage message);
  // Removes all that is shown. With `clearChatList` the lines are forgotten, too.
  void ClearAll(bool clearChatList);
  void ScrollToBottom();
  // The player may ask for lives again at `endTimeMs`; both in milliseconds of the server.
  void SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs);
  // Players who wait at the door, and one who waits no longer.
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

  const engine::Template* KindOf(const ChatMessage& message) const;
  bool Keep(ChatMessage message);
  void Show(const Message& message, bool isInitialMessage);
  bool UpdateHelp(const Message& message);
  void ReplaceHelp(const Row& row);
  void ApplyUserLeft(int64_t userId);
  void RemoveHelp(const Row& row);
  static engine::Routine RemoveSoon(engine::Ref<ChatTab> tab, Row row);
  void ForgetOldest();

  std::vector<Message> _chatMessages;     // as they came, also those that aren't shown
  std::map<std::string, Row> _helps;      // those who ask for lives, by the line that asked
  std::map<int64_t, Row> _helpsByFromId;  // and by the player
  std::map<int64_t, Row> _jrs;            // those who wait at the door, by the player
};

}  // namespace game
