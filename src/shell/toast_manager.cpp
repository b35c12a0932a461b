#include "shell/toast_manager.h"

#include "engine/fields.h"
#include "shell/fading_and_floating_text.h"

namespace game {
namespace {
const engine::Register<ToastManager> registered{"ToastManager"};
}

void ToastManager::Describe(engine::Fields& fields) { fields("ErrorMessage", ErrorMessage); }

void ToastManager::ShowErrorMessageAtPosition(const std::string& text, engine::Vec3 position) {
  ErrorMessage->SetPosition(position);
  ErrorMessage->TextItSelf->SetText(text);
  ErrorMessage->DoAnimation();
}

}  // namespace game
