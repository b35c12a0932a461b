#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

// Closes the hint after a while. Also called when the hint returns after another dialog has covered it.
void HintDialog::PlayedIn() {
  engine::CallLater(*this, ShownSeconds, [this] { Close(); });
}

}  // namespace game
