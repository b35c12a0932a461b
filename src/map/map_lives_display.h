// The player's lives, in the bar above the map.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "map/timer_helper.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

// How many there are, and when the next one comes. Reads them once a second.
class MapLivesDisplay : public engine::Component, public ITimer {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void DecreaseTimeLeft() override;

  // How players in cash mode get more, unless all lives are there.
  static void OfferVideo();

  engine::Link<engine::Label> LivesCount, TimeLeft;
  engine::Link<engine::Sprite> Heart;
};

}  // namespace game
