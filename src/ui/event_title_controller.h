// The title of an event, which lies over itself in several colours.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

// Japanese titles are set closer.
class EventTitleController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  std::vector<engine::Link<engine::Label>> BackgroundTexts;
};

}  // namespace game
