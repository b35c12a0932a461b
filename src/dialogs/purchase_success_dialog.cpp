#include "dialogs/purchase_success_dialog.h"

#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<PurchaseSuccessDialog> registered{"PurchaseSuccessDialog"};
}

void PurchaseSuccessDialog::PlayDialogInAnimation() {
  SimpleDialog::PlayDialogInAnimation();
  AudioManager::Play(AudioTag::LevelWinCoinReward, PlayMode::Frame);
}

void PurchaseSuccessDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_onComplete) _onComplete(_itemType);
}

}  // namespace game
