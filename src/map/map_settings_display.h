// The settings button. It has a dot if there were unread replies from the help desk when the map opened.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/routine.h"

namespace game {

class MapSettingsDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { StartRoutine(ShowUnreadRepliesLater()); }

  engine::Link<engine::Node> NotificationIndicator;

 private:
  engine::Routine ShowUnreadRepliesLater();
};

}  // namespace game
