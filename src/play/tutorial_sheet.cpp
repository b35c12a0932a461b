#include "play/tutorial_sheet.h"

#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"

namespace game {
namespace {

const engine::Register<TutorialSheet> registered{"TutorialSheet"};

constexpr float ThirdLineHeight = 0.3f;

}  // namespace

void TutorialSheet::Describe(engine::Fields& fields) {
  fields("Text", Text);
  fields("Sheet", Sheet);
  fields("Above", Above);
  fields("Below", Below);
}

void TutorialSheet::OnLateFrame() {
  const float growth = Text->LineCount() > 2 ? ThirdLineHeight : 0;
  const float change = growth - _growth;
  if (change == 0) return;
  _growth = growth;
  Sheet->Size.y += change;
  if (auto* box = Sheet->Host().Get<engine::BoxCollider>()) box->Size.y += change;
  const engine::Vec3 edgeMovement(0, change / 2, 0);
  for (const auto& part : Above) part->SetPosition(part->Position() + edgeMovement);
  for (const auto& part : Below) part->SetPosition(part->Position() - edgeMovement);
}

}  // namespace game
