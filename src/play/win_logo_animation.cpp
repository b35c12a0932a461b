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

void WinLogoAnimation::StartWinLogo(std::function<void()> onComplete,
                                    std::function<void()> onAnimationLoaded) {
  if (onAnimationLoaded) onAnimationLoaded();
  StartRoutine(Show(std::move(onComplete)));
}

engine::Routine WinLogoAnimation::Show(std::function<void()> onComplete) {
  engine::Node& logo = LogoAnimation->Host();
  logo.SetActive(true);
  AudioManager::PlayStinger(Stingers::StingerLogo, false);
  while (LogoAnimation->IsPlaying()) co_await engine::NextFrame();
  logo.SetActive(false);
  if (onComplete) onComplete();
}

void WinLogoAnimation::SkipAnimation() {
  StopRoutines();
  LogoAnimation->Host().SetActive(false);
}

}  // namespace game
