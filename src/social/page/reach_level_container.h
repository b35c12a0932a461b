// What teams are, for players who haven't come that far.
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
