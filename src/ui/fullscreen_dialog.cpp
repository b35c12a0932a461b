#include "ui/fullscreen_dialog.h"

namespace game {
namespace {
const engine::Register<FullscreenDialog> registered{"FullscreenDialog"};
}
}  // namespace game
