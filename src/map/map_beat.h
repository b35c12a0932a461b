// The beat to which icons and buttons on the map move. They all move at the same time, so that they also rest
// at the same time.
#pragma once

#include "engine/component.h"
#include "engine/signal.h"

namespace game {

// Between two beats everything rests, so an open map seldom has to be redrawn. Attached to the map's page.
// Pauses while the scene is dimmed behind a dialog, and while another page is open.
class MapBeat : public engine::Component {
 public:
  void OnFrame() override;
  engine::Signal<> OnBeat;

 private:
  float _secondsUntilBeat = 0.5f;  // the first beat comes soon after the map has opened
};

}  // namespace game
