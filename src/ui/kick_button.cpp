#include "ui/kick_button.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "engine/tween.h"
#include "shell/camera_helper.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
namespace {
const engine::Register<KickButton> registered{"KickButton"};
}

void KickButton::Describe(engine::Fields& fields) {
  fields("Up", Up);
  fields("Down", Down);
}

// Closes the bubble when a touch begins outside of it.
void KickButton::OnFrame() {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (touch.Phase != engine::TouchPhase::Began || !camera) return;
  const engine::Vec2 position = camera->ToWorld(touch.Position);
  const bool isInBubble = std::ranges::any_of(Host().GetAllInChildren<engine::BoxCollider>(),
                                              [&](const auto* box) { return box->Contains(position); });
  if (isInBubble) return;
  _closingTouch = touch.Number;
  Hide();
}

// Opens or closes the bubble. If the current touch has already closed it in OnFrame, the bubble stays closed.
void KickButton::Toggle(float minY) {
  if (_closingTouch == engine::Input::Instance().Current().Number) return;
  if (IsActive()) return Hide();
  const auto* list = Host().GetInParents<VerticalScrollController>();
  Show(list && list->Host().ToLocal(Host().WorldPosition()).y < minY);
}

void KickButton::Show(bool isUp) {
  Host().SetActive(true);
  Up->SetActive(isUp);
  Down->SetActive(!isUp);
  engine::KillTweens(Host());
  Host().SetScale(0);
  engine::ScaleTo(Host(), 1, 0.3f).SetEase(engine::Ease::OutBack);
}

}  // namespace game
