#include "play/tutorial_sheet.h"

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
  const float growthChange = growth - std::exchange(_growth, growth);
  if (growthChange == 0) return;
  Sheet->Size.y += growthChange;
  for (const auto& part : Above) part->SetPosition(part->Position() + engine::Vec3(0, growthChange / 2, 0));
  for (const auto& part : Below) part->SetPosition(part->Position() - engine::Vec3(0, growthChange / 2, 0));
}

}  // namespace game
