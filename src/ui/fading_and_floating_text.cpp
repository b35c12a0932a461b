#include "ui/fading_and_floating_text.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/touch.h"
#include "engine/visual_tweens.h"
#include "shell/camera_helper.h"

namespace game {
namespace {

const engine::Register<FadingAndFloatingText> registered{"FadingAndFloatingText"};

constexpr float RiseDistance = 1;
constexpr float ButtonHeightRatio = 0.13f;  // of a large button, as a fraction of the screen's width

}  // namespace

void FadingAndFloatingText::Describe(engine::Fields& fields) {
  fields("TextItSelf", TextItSelf);
  fields("Plate", Plate);
}

void FadingAndFloatingText::DoAnimation() {
  if (Host().Active())
    Animate();
  else
    Host().SetActive(true);  // OnEnabled starts the animation
}

void FadingAndFloatingText::Animate() {
  engine::Node& node = Host();
  engine::Label& text = *TextItSelf;
  const engine::Vec2 size = MessageSize();
  const engine::Vec3 start = StartPosition(size);
  node.SetWorldPosition(start);
  node.SetScale(0.1f);
  text.Color.A = 1;
  const float visibleTime = text.LineCount() > 2 ? 4.5f : 2.5f;  // long messages take longer to read
  _sequence.Kill();
  engine::Sequence sequence(*this);
  sequence.Insert(0, engine::ScaleTo(node, 1, 0.1f).SetEase(engine::Ease::OutSine));
  sequence.Insert(0, engine::MoveToWorld(node, start + engine::Vec3(0, RiseDistance, 0), 2));
  sequence.Insert(visibleTime, engine::FadeTo(text, 0, 0.5f));
  if (Plate) {
    Plate->Size = size;
    Plate->Color.A = 1;
    sequence.Insert(visibleTime, engine::FadeTo(*Plate, 0, 0.5f));
  }
  sequence.OnComplete([&node] { node.SetActive(false); });
  _sequence = sequence;
}

// Returns the size of the text with a margin around it.
engine::Vec2 FadingAndFloatingText::MessageSize() const {
  const engine::Label& text = *TextItSelf;
  const float em = text.EmSize() * text.Layout().Size;
  return {text.TextWidth() + 2 * em, (engine::LineHeight * float(text.LineCount()) + 1) * em};
}

// Returns the position where the message starts to rise. On its way, it mustn't hide the button that the
// player has just tapped.
engine::Vec3 FadingAndFloatingText::StartPosition(engine::Vec2 size) const {
  const engine::Touch& touch = engine::Input::Instance().Current();
  const engine::Camera* camera = CameraHelper->CurrentCamera.Get();
  if (touch.Number == 0 || !camera) return _origin;
  const engine::Vec2 tapped = camera->ToWorld(touch.Position);
  const float clearance = (size.y + ButtonHeightRatio * camera->Width()) / 2;
  const bool hidesButton = std::abs(tapped.x - _origin.x) < size.x / 2 && tapped.y > _origin.y - clearance &&
                           tapped.y < _origin.y + RiseDistance + clearance;
  return hidesButton ? engine::Vec3(_origin.x, tapped.y + clearance, _origin.z) : _origin;
}

}  // namespace game
