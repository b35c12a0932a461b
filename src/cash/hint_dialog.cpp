#include "cash/hint_dialog.h"

namespace game {
namespace {
const engine::Register<HintDialog> registered{"HintDialog"};
constexpr float ShownSeconds = 5;
}  // namespace

void HintDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  engine::CallLater(ShownSeconds, [this] { Close(); }).SetTarget(*this);
}

}  // namespace game
