// Chat row with a member's request for lives.
#pragma once

#include <vector>

#include "social/life_request.h"
#include "social/page/chat_entry.h"

namespace game {

class HelpEntry : public ChatEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare(const std::shared_ptr<ChatRow>& row) override;

  // Whether the player can still give a life for this request.
  static bool CanBeHelped(const ChatRow& row);
  void HelpClicked();
  void DisabledHelpClick();

  engine::Link<engine::Node> HelpButton, HelpButtonActive, HelpButtonDisabled;
  engine::Link<engine::Label> HelpCountsText;
  std::vector<engine::Link<engine::Node>> BarSegments;  // one for each life, shown once it is given

 private:
  void UpdateButton();
};

}  // namespace game
