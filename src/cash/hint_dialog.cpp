#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

// If another dialog has covered this one, the full time starts again when this one returns to the front.
void HintDialog::PlayedIn() {
  engine::CallLater(ShownSeconds, [this] { Close(); }).SetOwner(*this);
}

}  // namespace game
