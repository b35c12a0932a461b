#include "ui/optimised_vertical_scroll_controller.h"

#include <cmath>

#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<OptimisedVerticalScrollController> registered{"OptimisedVerticalScrollController"};

constexpr float MaxVisibleDistance = 10;  // rows farther away are outside the visible area

}  // namespace

void OptimisedVerticalScrollController::Describe(engine::Fields& fields) {
  VerticalScrollController::Describe(fields);
  fields("ShouldOptimise", ShouldOptimise);
}

void OptimisedVerticalScrollController::AfterUpdate() {
  if (!ShouldOptimise) return;
  for (const auto& row : GetContent()) {
    if (!row) continue;
    const float y = row->Position().y + Content->Position().y;
    row->SetActive(std::abs(y) < MaxVisibleDistance);
  }
}

}  // namespace game
