// A button that selects one of several pages.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Shows one of two nodes, depending on whether the button is selected.
class TabButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // `animated`: the button bounces and plays a sound when it is selected.
  void Select(bool isSelected, bool animated);
  // Called when the button is tapped. The tap alone doesn't select the button: call Select for that.
  std::function<void()> OnClick;

  engine::Link<engine::Node> SelectedContainer, NotSelectedContainer;
};

}  // namespace game
