// Icon of the crown rush, beside the map.
#pragma once

#include "events/event_display.h"

namespace game {

// Visible while the crown rush runs. When it ends, the crowns on the level button disappear as well.
class CrownRushDisplay : public EventDisplay {
 public:
  void Prepare() override;
  void OnClick() override;

 protected:
  void OnFinished() override;
};

}  // namespace game
