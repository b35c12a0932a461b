#include "ui/simple_dialog.h"

#include "engine/collider.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "shell/camera_helper.h"
#include "ui/touch_bounds.h"

namespace game {
namespace {
const engine::Register<SimpleDialog> registered{"SimpleDialog"};
}

void SimpleDialog::DialogCreated() {
  FrameCreated = engine::Loop::CurrentFrame();
  DisableColliders();
  PutMiddle();
}

void SimpleDialog::PutMiddle() {
  const float height = CameraHelper->IsIpad ? IPadOffsetY : OffsetY;
  Host().SetWorldPosition({0, height, -2});
}

// Plays the animation in which the dialog pops up. Its buttons work as soon as the animation has ended.
void SimpleDialog::PlayDialogInAnimation() {
  Host().SetActive(true);
  PutMiddle();
  const float scale = Host().Scale().x;
  engine::Sequence pop(*this);
  pop.Append(engine::ScaleTo(Host(), scale + 0.02f, PopInTimeScale * 0.08f));
  pop.Append(engine::ScaleTo(Host(), scale - 0.01f, PopInTimeScale * 0.06f));
  pop.Append(engine::ScaleTo(Host(), scale, PopInTimeScale * 0.04f));
  pop.AppendCallback([this] {
    EnableColliders();
    SetDialogBounds();  // the dialog may have adapted its size to its content
    PlayedIn();
    if (_shouldCloseWhenInFront) Close();
  });
  _inAnimation = pop;
}

void SimpleDialog::CloseWhenInFront() {
  _shouldCloseWhenInFront = true;
  Close();
}

void SimpleDialog::ShowImmediately() {
  Host().SetActive(true);
  PutMiddle();
  EnableColliders();
  PlayedIn();
  if (_shouldCloseWhenInFront) Close();
}

engine::Tween SimpleDialog::PlayDialogOutAnimation() {
  PlayDialogOutFast();
  return {};
}

void SimpleDialog::PlayDialogOutFast() {
  _inAnimation.Kill();
  DisableColliders();
  Host().SetActive(false);
}

void SimpleDialog::SetDialogBounds() {
  if (const auto* bounds = Host().GetInChildren<TouchBounds>(true)) DialogBounds = bounds->Area();
}

void SimpleDialog::EnableColliders() {
  _isInteractive = true;
  for (const auto& box : std::exchange(_disabledColliders, {}))
    if (box) box->SetEnabled(true);
}

void SimpleDialog::DisableColliders() {
  _isInteractive = false;
  for (engine::BoxCollider* box : Host().GetAllInChildren<engine::BoxCollider>(true)) {
    if (!box->Enabled()) continue;
    box->SetEnabled(false);
    _disabledColliders.emplace_back(box);
  }
}

}  // namespace game
