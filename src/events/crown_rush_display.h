// Icon of the crown rush, beside the map.
#pragma once

#include "events/event_display.h"

namespace game {

// Icon that is visible during the crown rush. When the event ends, the crowns on the level button disappear
// as well.
class CrownRushDisplay : public EventDisplay {
 public:
  void Prepare() override;
  void OnClick() override;

 protected:
  void OnFinished() override;
};

}  // namespace game
