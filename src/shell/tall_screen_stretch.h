// Lists use the room of screens that are longer than 9:16.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Stretches downwards: upper edges stay where they are. On a page of the map there is all the room that
// MapPageSizer finds; a dialog takes its part of what the screen is longer.
class TallScreenStretch : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Fit(); }
  void OnFrame() override { Fit(); }

  // These get higher: their pictures, their boxes and what they cut off. What lies below another of them
  // moves with it.
  std::vector<engine::Link<engine::Node>> Stretched;
  std::vector<engine::Link<engine::Node>> Lowered;   // these move down with the lower edge
  std::vector<engine::Link<engine::Node>> Centered;  // these stay in the middle
  float Part = 0.3f;

 private:
  void Fit();
  float Room() const;
  void Stretch(engine::Node& node, float more) const;

  float _room = 0;
};

}  // namespace game
