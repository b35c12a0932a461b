#include "ui/close_blocked_dialog.h"

namespace game {
namespace {
const engine::Register<CloseBlockedDialog> registered{"CloseBlockedDialog"};
}
}  // namespace game
