// Adapts the letter spacing of event titles to the language.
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
