#include "play/win_logo_animation.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "ui/audio_manager.h"

namespace game {
namespace {
const engine::Register<WinLogoAnimation> registered{"WinLogoAnimation"};
}

void WinLogoAnimation::Describe(engine::Fields& fields) { fields("LogoAnimation", LogoAnimation); }

engine::Routine WinLogoAnimation::StartWinLogo() {
  LogoAnimation->Host().SetActive(true);
  AudioManager::PlayStinger(Stingers::StingerLogo, false);
  while (LogoAnimation->IsPlaying()) co_await engine::NextFrame();
  LogoAnimation->Host().SetActive(false);
}

void WinLogoAnimation::SkipAnimation() { LogoAnimation->Host().SetActive(false); }

}  // namespace game
