// How many lives wait in the inbox, on the button that leads there.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "map/counter_hit.h"

namespace engine {
class Label;
class Template;
}  // namespace engine

namespace game {

// Sits on the badge, which is off while no life waits.
class InboxTab : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Shows what is in the inbox now. In cash mode nothing can be taken out of it.
  void UpdateToCurrentCount();
  void UpdateCount(int count);
  // A life has landed.
  void PlayHitAnimation();

  engine::Link<engine::Node> InboxButton;
  engine::Link<engine::Label> InboxCountText;
  const engine::Template* LifeCollectParticle = nullptr;

 private:
  CounterHit _hit;
};

}  // namespace game
