#include "ui/fading_and_floating_text.h"

#include "engine/fields.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {
const engine::Register<FadingAndFloatingText> registered{"FadingAndFloatingText"};
}

void FadingAndFloatingText::Describe(engine::Fields& fields) {
  fields("TextItSelf", TextItSelf);
  fields("Plate", Plate);
}

void FadingAndFloatingText::OnEnabled() { DoAnimation(); }

void FadingAndFloatingText::DoAnimation() {
  engine::Node& node = Host();
  if (!node.Active()) return node.SetActive(true);  // which begins here again
  engine::Label& text = *TextItSelf;
  node.SetWorldPosition(_origin);
  node.SetScale(0.1f);
  text.Color.A = 1;
  _sequence.Kill();
  engine::Sequence sequence(*this);
  sequence.Insert(0, engine::ScaleTo(node, 1, 0.1f).SetEase(engine::Ease::OutSine));
  sequence.Insert(0, engine::MoveToWorld(node, _origin + engine::Vec3(0, 1, 0), 2));
  sequence.Insert(2.5f, engine::FadeTo(text, 0, 0.5f));
  if (Plate) {
    const float em = text.EmSize() * text.Layout().Size;
    Plate->Size = {text.TextWidth() + 2 * em, (1.15f * float(text.LineCount()) + 1) * em};
    Plate->Color.A = 1;
    sequence.Insert(2.5f, engine::FadeTo(*Plate, 0, 0.5f));
  }
  sequence.OnComplete([&node] { node.SetActive(false); });
  _sequence = sequence;
}

}  // namespace game
