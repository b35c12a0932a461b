// Badge in the map's navigation bar: the number of lives in the inbox.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "map/counter_hit_effect.h"

namespace engine {
class Label;
class Template;
}  // namespace engine

namespace game {

// Shows the number of lives in the inbox. Hidden if the inbox is empty.
class InboxTab : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Shows the number of lives in the inbox. Always 0 in cash mode, where players can't take these lives.
  void UpdateToCurrentCount();
  void UpdateCount(int count);
  // Called when a flying life has landed.
  void PlayHitAnimation();

  engine::Link<engine::Node> InboxButton;
  engine::Link<engine::Label> InboxCountText;
  const engine::Template* LifeCollectParticle = nullptr;

 private:
  CounterHitEffect _hitEffect;
};

}  // namespace game
