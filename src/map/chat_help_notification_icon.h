// Badge in the map's navigation bar: the number of teammates to whom the player can give a life.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class ChatHelpNotificationIcon : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void UpdateCount(int count);
  void Show() { Host().SetActive(true); }
  void Hide() { Host().SetActive(false); }

  engine::Link<engine::Label> CountText;
};

}  // namespace game
