#include "ui/event_title_controller.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/texts.h"

namespace game {
namespace {
const engine::Register<EventTitleController> registered{"EventTitleController"};
constexpr float JapaneseSpacing = -4.2f;
}  // namespace

void EventTitleController::Describe(engine::Fields& fields) { fields("BackgroundTexts", BackgroundTexts); }

void EventTitleController::OnStart() {
  if (engine::Language() != "ja") return;
  for (auto& text : BackgroundTexts) text->Spacing = JapaneseSpacing;
}

}  // namespace game
