// The title of an event, drawn as several labels of different colours on top of each other.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
}

namespace game {

// Reduces the letter spacing of Japanese titles.
class EventTitleController : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  std::vector<engine::Link<engine::Label>> BackgroundTexts;
};

}  // namespace game
