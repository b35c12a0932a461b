#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

// Closes the hint after a while. If another dialog covers the hint, the full time starts again afterwards.
void HintDialog::PlayedIn() {
  engine::CallLater(ShownSeconds, [this] { Close(); }).SetOwner(*this);
}

}  // namespace game
