// The messages of the player's team.
#pragma once

#include "engine/component.h"
#include "engine/per_run.h"

namespace game {

class ChatTab : public engine::Component, public engine::SingleInstance<ChatTab> {
 public:
  // Shows all messages anew: others may be allowed now.
  void RefreshChatMessages() {}
};

}  // namespace game
