#include "ui/fit_to_picture.h"

#include <algorithm>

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

// Fingers miss lower boxes too often. In the units of TextStyle::Size: 7 mm on a phone of 5 inches.
constexpr float MinTouchHeight = 0.8f;
}  // namespace

void FitToPicture::Describe(engine::Fields& fields) {
  fields("Text", Text);
  fields("Group", Group);
  fields("Raise", Raise);
  fields("Margin", Margin);
}

void FitToPicture::OnCreated() {
  const engine::Vec2 size = Host().Get<engine::Sprite>()->DrawnSize();
  const float textScale = engine::DesignSpace::Of(Host()).TextScale;
  const float contentWidth = size.x - Margin * textScale;
  const float contentY = size.y * Raise;  // slightly above the middle of the picture
  if (engine::BoxCollider* box = Host().Get<engine::BoxCollider>())
    box->Size = {size.x, std::max(size.y, MinTouchHeight * textScale)};
  if (Text) {
    Text->Width = contentWidth;
    const float x = Text->Align == engine::Align::Left ? -contentWidth / 2 : 0;
    Text->Host().SetPosition(engine::Vec2(x, contentY));
  }
  if (Group) {
    Group->Width = contentWidth;
    Group->Host().SetPosition(engine::Vec2(0, contentY));
  }
}

}  // namespace game
