// Content of the team page while teams are still locked.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
}

namespace game {

class ReachLevelContainer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override;

  engine::Link<engine::Label> LevelText;
};

}  // namespace game
