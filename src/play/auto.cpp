#include "play/auto.h"

#include <algorithm>

#include "engine/loop.h"

namespace game {

// Moves the node in world space, on a quadratic Bézier curve.
engine::Routine Auto::CurveToGlobal(engine::Ref<engine::Node> node, engine::Vec3 control, engine::Vec3 to,
                                    float duration, engine::Ease ease) {
  using engine::Lerp;
  if (!node) co_return;
  const engine::Vec3 from = node->WorldPosition();
  for (float elapsed = 0; elapsed < duration;) {
    elapsed = std::min(elapsed + engine::StepSeconds, duration);
    const float progress = engine::Eased(ease, elapsed / duration);
    node->SetWorldPosition(Lerp(Lerp(from, control, progress), Lerp(control, to, progress), progress));
    co_await engine::NextFrame();
    if (!node) co_return;
  }
  node->SetWorldPosition(to);
}

}  // namespace game
