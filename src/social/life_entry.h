// Row in the list of received lives that the player hasn't taken yet.
#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class LivesInbox;

struct LivesScrollItemData {
  std::string Name;  // name of the player who sent the life
  int64_t Id = 0;    // id of the life's entry in the inbox
  engine::Ref<LivesInbox> Inbox;
  int Type = 0;  // InboxDAO::ASK_LIVES_TYPE or DAILY_BONUS_LIVES_TYPE
};

class LifeEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const LivesScrollItemData& data);
  void OnGetClick();

  engine::Link<engine::Label> Name, Description;

 private:
  int64_t _id = 0;
  engine::Ref<LivesInbox> _currentInbox;
};

}  // namespace game
