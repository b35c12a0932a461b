// Map icon of the crown rush.
#pragma once

#include "events/event_display.h"

namespace game {

// Icon that is visible during the crown rush. When the event ends, also hides the crowns on the level button.
class CrownRushDisplay : public EventDisplay {
 public:
  void Prepare() override;
  void OnClick() override;

 protected:
  void OnFinished() override;
};

}  // namespace game
