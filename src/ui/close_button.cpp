#include "ui/close_button.h"

#include "engine/node.h"
#include "ui/audio_manager.h"
#include "ui/dialog.h"

namespace game {
namespace {
const engine::Register<CloseButton> registered{"CloseButton"};
}

void CloseButton::PerformAction() {
  AudioManager::Play(AudioTag::UiClose, PlayMode::Multiple);
  if (auto* dialog = Host().GetInParents<Dialog>()) dialog->Close();
}

}  // namespace game
