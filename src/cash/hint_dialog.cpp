#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

// Another dialog may cover it: it begins anew when it comes back.
void HintDialog::PlayedIn() {
  engine::CallLater(ShownSeconds, [this] { Close(); }).SetTarget(*this);
}

}  // namespace game
