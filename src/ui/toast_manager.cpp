#include "ui/toast_manager.h"

#include "engine/fields.h"
#include "engine/texts.h"
#include "ui/fading_and_floating_text.h"

namespace game {
namespace {
const engine::Register<ToastManager> registered{"ToastManager"};
}

void ToastManager::Describe(engine::Fields& fields) { fields("ErrorMessage", ErrorMessage); }

void ToastManager::ShowTerm(std::string_view key, engine::Vec3 position) {
  ShowErrorMessageAtPosition(engine::Term(key), position);
}

void ToastManager::ShowErrorMessageAtPosition(const std::string& text, engine::Vec3 position) {
  if (!Instance()) return;
  FadingAndFloatingText& message = *Instance()->ErrorMessage;
  message.SetPosition(position);
  message.TextItSelf->SetText(text);
  message.DoAnimation();
}

}  // namespace game
