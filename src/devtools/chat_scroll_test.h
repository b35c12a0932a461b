// For developers: a test bench for the chat list.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/object.h"
#include "social/page/chat_scroll_controller.h"

namespace game {

// Adds and removes rows when the developer taps a button. Used by the template Tools/chat_bench.
class ChatScrollTest : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<ChatScrollController> CurrentChatScrollController;
  const engine::Template* HelpEntry = nullptr;

 private:
  void OnAddClick();
  void RemoveItem(size_t index);

  std::vector<ChatScrollController::Row> _list;
};

}  // namespace game
