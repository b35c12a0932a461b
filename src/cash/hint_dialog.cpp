#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

// If another dialog has covered the hint, the hint is shown for the full time again afterwards.
void HintDialog::PlayedIn() {
  engine::CallLater(ShownSeconds, [this] { Close(); }).SetOwner(*this);
}

}  // namespace game
