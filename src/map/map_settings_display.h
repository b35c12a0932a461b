// The button of the settings, with a dot on it while the help desk has answered.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/routine.h"

namespace game {

class MapSettingsDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { StartRoutine(WaitAndCheck()); }

  engine::Link<engine::Node> NotificationIndicator;

 private:
  engine::Routine WaitAndCheck();
};

}  // namespace game
