// A list that switches off the rows that are out of sight.
#pragma once

#include "ui/vertical_scroll_controller.h"

namespace game {

class OptimisedVerticalScrollController : public VerticalScrollController {
 public:
  void Describe(engine::Fields& fields) override;
  // Rows between these heights, measured in the list's own space, are on.
  void SetPoolDimensions(float max, float min) { _max = max, _min = min; }
  bool ShouldOptimise = true;

 protected:
  void AfterUpdate() override;

 private:
  float _max = 10, _min = -10;
};

}  // namespace game
