#include "ui/fit_to_picture.h"

#include "engine/collider.h"
#include "engine/design_space.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "ui/side_by_side.h"

namespace game {
namespace {
const engine::Register<FitToPicture> registered{"FitToPicture"};
}

void FitToPicture::Describe(engine::Fields& fields) {
  fields("Text", Text);
  fields("Group", Group);
  fields("Raise", Raise);
  fields("Margin", Margin);
}

void FitToPicture::OnCreated() {
  const engine::Vec2 size = Host().Get<engine::Sprite>()->DrawnSize();
  const float width = size.x - Margin * engine::DesignSpace::Of(Host()).TextScale;
  if (engine::BoxCollider* box = Host().Get<engine::BoxCollider>()) box->Size = size;
  if (Text) {
    Text->Width = width;
    const bool fromLeft = Text->Align == engine::Align::Left;
    Text->Host().SetPosition(engine::Vec2(fromLeft ? -width / 2 : 0, size.y * Raise));
  }
  if (Group) {
    Group->Width = width;
    Group->Host().SetPosition(engine::Vec2(0, size.y * Raise));
  }
}

}  // namespace game
