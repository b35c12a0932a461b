// A bubble that opens when the player taps a row of a list. It contains a button for an action, such as
// reporting a chat message.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// A bubble with a button for one row of a list. It opens below the row, or above it if there is no space
// below. Any touch outside the bubble closes it, so only one is open at a time.
class KickButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnFrame() override;
  void OnDisabled() override { Hide(); }  // closes when its row is deactivated

  // Called when the row is tapped: opens the bubble, or closes it if it is open. `minY`: if the row's y
  // position in the list is lower than this, the bubble opens above the row.
  void Toggle(float minY = 1.3f);
  void Show(bool isUp);
  void Hide() { Host().SetActive(false); }
  bool IsActive() const { return Host().ActiveSelf(); }

  engine::Link<engine::Node> Up, Down;

 private:
  uint32_t _closingTouch = ~0u;  // the touch that closed the bubble
};

}  // namespace game
