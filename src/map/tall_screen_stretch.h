// Makes lists taller on screens that are taller than 9:16.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Stretches nodes downwards on tall screens. On a page of the map, they grow by the page's whole extra
// height. In a dialog, they grow by a fraction (Part) of the screen's extra height.
class TallScreenStretch : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { Fit(); }
  void OnFrame() override { Fit(); }

  // Nodes that get taller, together with their sprites, boxes and clip areas.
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
