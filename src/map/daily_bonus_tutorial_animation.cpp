#include "map/daily_bonus_tutorial_animation.h"

#include "engine/template.h"
#include "map/daily_bonus_display.h"
#include "play/map_tutorial.h"
#include "shell/constants.h"

namespace game {
namespace {
constexpr float ArrowOffset = 2.1f, ArrowSwing = -0.46f;  // below the icon
}

void DailyBonusTutorialAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (!MapTutorial::ShouldDisplayDailyBonusTutorial()) return onComplete(false);
  MapTutorial::CompleteDailyBonusTutorial();
  const engine::Ref<DailyBonusDisplay> icon = _dailyBonusDisplay;
  const engine::Ref<MapTutorial> tutorial = _mapTutorialReference->Copy().Get<MapTutorial>();
  tutorial->Init("", {0, 0, 0}, LetTap(onComplete),
                 [icon] { MapTutorial::BringToFront(icon->Host(), false); });
  tutorial->EnableBackgroundButton(true);
  MapTutorial::BringToFront(icon->Host(), true);
  icon->SetClickOnceCallback(
      [tutorial] {
        if (tutorial) tutorial->HideTutorial();
      },
      [tutorial] {
        if (tutorial) tutorial->Remove(false);
      });
  Later(Constants::PointFiveSeconds, [tutorial, icon] {
    if (!tutorial) return;
    tutorial->FadeInBackground();
    tutorial->ShowArrow(icon->Host().WorldPosition(), 0, ArrowSwing);
    icon->SetTutorialMembers(*tutorial->ArrowContainer, ArrowOffset);
  });
}

}  // namespace game
