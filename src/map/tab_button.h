// A button that chooses one of several pages.
#pragma once

#include <functional>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"

namespace game {

// Has two looks, of which one is shown.
class TabButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Animated, it gives way and clicks.
  void Select(bool isSelected, bool animated);
  // Set by the pages that it belongs to.
  std::function<void()> OnClick;

  engine::Link<engine::Node> SelectedContainer, NotSelectedContainer;
};

}  // namespace game
