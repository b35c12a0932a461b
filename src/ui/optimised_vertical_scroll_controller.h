// A list that deactivates rows far outside the visible area.
#pragma once

#include "ui/vertical_scroll_controller.h"

namespace game {

class OptimisedVerticalScrollController : public VerticalScrollController {
 public:
  void Describe(engine::Fields& fields) override;
  bool ShouldOptimise = true;

 protected:
  void AfterUpdate() override;
};

}  // namespace game
