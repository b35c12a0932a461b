// The shared beat of the icons and buttons on the map: they all move at the same time, and rest in between.
#pragma once

#include "engine/component.h"
#include "engine/signal.h"

namespace game {

// Raises OnBeat at regular intervals. Nothing moves between two beats, so an open map seldom has to be
// redrawn. Attached to the map's page. Pauses while the scene is dimmed behind a dialog, and while another
// page is open.
class MapBeat : public engine::Component {
 public:
  void OnFrame() override;
  engine::Signal<> OnBeat;

 private:
  float _secondsUntilBeat = 0.5f;  // the first beat comes soon after the map has opened
};

}  // namespace game
