// The player's lives, in the bar above the map.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "map/counter_hit_effect.h"
#include "map/timer_helper.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

// Shows how many lives there are, and when the next one is due. The heart beats when the player gets lives.
class MapLivesDisplay : public engine::Component, public ITimer {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void DecreaseTimeLeft() override { Refresh(); }

  // In cash mode, offers a video for more lives, unless the player's lives are full.
  static void OfferVideo();

  engine::Link<engine::Label> LivesCount, TimeLeft;
  engine::Link<engine::Sprite> Heart;
  const engine::Template* LifeCollectParticle = nullptr;

 private:
  void Refresh();

  int _lives = 0;
  CounterHitEffect _hitEffect;
};

}  // namespace game
