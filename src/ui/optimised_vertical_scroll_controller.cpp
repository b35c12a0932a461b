#include "ui/optimised_vertical_scroll_controller.h"

#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<OptimisedVerticalScrollController> registered{"OptimisedVerticalScrollController"};
}

void OptimisedVerticalScrollController::Describe(engine::Fields& fields) {
  VerticalScrollController::Describe(fields);
  fields("ShouldOptimise", ShouldOptimise);
}

void OptimisedVerticalScrollController::AfterUpdate() {
  if (!ShouldOptimise) return;
  for (const auto& row : GetContent()) {
    if (!row) continue;
    const float y = row->Position().y + Content->Position().y;
    row->SetActive(_min < y && y < _max);
  }
}

}  // namespace game
