#include "ui/on_close_callback_dialog.h"

namespace game {
namespace {
const engine::Register<OnCloseCallbackDialog> registered{"OnCloseCallbackDialog"};
}
}  // namespace game
