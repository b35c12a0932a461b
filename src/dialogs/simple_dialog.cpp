#include "dialogs/simple_dialog.h"

#include "dialogs/touch_bounds.h"
#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "shell/camera_helper.h"

namespace game {
namespace {
const engine::Register<SimpleDialog> registered{"SimpleDialog"};
}

void SimpleDialog::Describe(engine::Fields& fields) {
  Dialog::Describe(fields);
  fields("Colliders", Colliders);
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

// The buttons work as soon as the dialog stands still.
void SimpleDialog::PlayDialogInAnimation() {
  Host().SetActive(true);
  PutMiddle();
  const float scale = Host().Scale().x;
  engine::Sequence pop(*this);
  pop.Append(engine::ScaleTo(Host(), scale + 0.02f, PopInTime * 0.08f));
  pop.Append(engine::ScaleTo(Host(), scale - 0.01f, PopInTime * 0.06f));
  pop.Append(engine::ScaleTo(Host(), scale, PopInTime * 0.04f));
  pop.AppendCallback([this] {
    EnableColliders();
    PlayedIn();
  });
  _inAnimation = pop;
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
  if (!TouchBounds) return;
  const engine::Vec2 middle = engine::Vec2(Host().WorldPosition()) + TouchBounds->Offset;
  const engine::Vec2 half = TouchBounds->Size * engine::Vec2(Host().Scale()) * 0.5f;
  DialogBounds = {middle - half, middle + half};
}

void SimpleDialog::EnableColliders() {
  for (auto& collider : Colliders)
    if (collider) collider->SetEnabled(true);
}

void SimpleDialog::DisableColliders() {
  for (auto& collider : Colliders)
    if (collider) collider->SetEnabled(false);
}

}  // namespace game
