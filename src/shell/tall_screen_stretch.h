// Makes lists taller on screens that are longer than 9:16.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Stretches downwards: upper edges stay where they are. A page of the map uses all the additional height that
// MapPageSizer has found, a dialog only a part of the screen's additional height (Part).
class TallScreenStretch : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Fit(); }
  void OnFrame() override { Fit(); }

  // Nodes that get taller, with their sprites, boxes and clip areas. Descendants of other nodes in this list
  // move with them.
  std::vector<engine::Link<engine::Node>> Stretched;
  std::vector<engine::Link<engine::Node>> Lowered;   // nodes that move down with the lower edge
  std::vector<engine::Link<engine::Node>> Centered;  // nodes that stay in the middle
  float Part = 0.3f;

 private:
  void Fit();
  float ExtraHeight() const;
  void Stretch(engine::Node& node, float growth) const;

  float _extraHeight = 0;
};

}  // namespace game
