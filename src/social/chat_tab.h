// The messages of the player's team.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/per_run.h"
#include "map/tab_page.h"
#include "social/chat_message.h"
#include "social/team_member.h"

namespace game {

class ChatTab : public TabPage, public engine::SingleInstance<ChatTab> {
 public:
  // Shows all messages anew: others may be allowed now.
  void RefreshChatMessages() {}

  // --- What the connection tells ---

  // One more line, at the lower end. Those of the history (`isInitialMessage`) come without a movement.
  void AddMessage(ChatMessage message, bool isInitialMessage, bool shouldUpdateMessageList) {}
  // Removes all that is shown, and forgets the lines, too.
  void ClearAll(bool clearChatList) {}
  // Only forgets the lines.
  void ResetMessages() {}
  void ScrollToBottom() {}
  // The player may ask for lives again at `endTimeMs`; both in milliseconds of the server.
  void SetAskLifeTime(int64_t serverTimeMs, int64_t endTimeMs) {}
  // Players who wait at the door, and one who waits no longer.
  void AddJoinRequest(const JoinRequest& request, bool playAnimation) {}
  void AddJoinRequests(const std::vector<JoinRequest>& requests) {}
  void RemoveRequest(int64_t userId) {}
};

}  // namespace game
