// The crown rush beside the map.
#pragma once

#include "events/event_display.h"

namespace game {

// There as long as it runs; the crowns on the level button go with it.
class CrownRushDisplay : public EventDisplay {
 public:
  void Prepare() override;
  void OnClick() override;

 protected:
  void OnFinished() override;
};

}  // namespace game
