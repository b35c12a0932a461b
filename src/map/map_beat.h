// The beat in which things on the map move, all at once, to rest together in between.
#pragma once

#include "engine/component.h"
#include "engine/signal.h"

namespace game {

// So a map that lies open needn't be drawn most of the time. Sits on the page; waits behind a dialog and
// beside another page.
class MapBeat : public engine::Component {
 public:
  void OnFrame() override;
  engine::Signal<> Begins;

 private:
  float _left = 0.5f;  // seconds: the first one begins when the page can be seen
};

}  // namespace game
