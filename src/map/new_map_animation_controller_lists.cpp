// Defines the steps of the map's opening sequence. There is one list for the start of the game and one for
// the return from a level. A third, shorter list shows news while the map is already open.
#include <utility>

#include "data/chest_helper.h"
#include "data/level_helper.h"
#include "events/event_animation.h"
#include "events/team_chest_display.h"
#include "league/champions_league_animation.h"
#include "map/booster_unlock_animation.h"
#include "map/consent_popup_animation.h"
#include "map/daily_bonus_display.h"
#include "map/daily_bonus_tutorial_animation.h"
#include "map/episode_unlocked_animation.h"
#include "map/facebook_status_animation.h"
#include "map/initial_dialogs_animation.h"
#include "map/level_unlocked_animation.h"
#include "map/map_manager.h"
#include "map/more_levels_dialog_animation.h"
#include "map/new_map_animation_controller.h"
#include "map/purchase_retry_success_animation.h"
#include "map/rate_us_dialog_animation.h"
#include "map/social_tutorial_animation.h"
#include "map/star_chest_display.h"
#include "map/star_chest_initial_open_animation.h"
#include "map/static_map_star_collect_animation.h"
#include "map/tavo_chest_animation.h"
#include "map/tavo_chest_display.h"

namespace game {
namespace {

struct Steps {
  template <class Step, class... Arguments>
  void Add(Arguments&&... arguments) {
    All.push_back(std::make_unique<Step>(std::forward<Arguments>(arguments)...));
  }
  NewMapAnimationController::Animations All;
};

// Delay of the dialogs that follow the flight of the stars, in seconds.
constexpr float DelayAfterStars = 0.5f;

int HighestLevelWon() { return LevelHelper::Instance()->GetHighestLevelUserWon(); }

void AddEventSteps(Steps& steps, bool showAfterActiveDialogIsClosed = false) {
  steps.Add<CrownRushAnimation>();
  steps.Add<StarTournamentAnimation>();
  steps.Add<TeamChestAnimation>();
  steps.Add<TeamTournamentAnimation>();
  steps.Add<ChampionsLeagueAnimation>(showAfterActiveDialogIsClosed);
}

// Adds the steps that show news while the map is already open, perhaps with a dialog in front of it.
void AddStepsOnOpenMap(Steps& steps, NewMapAnimationController& map) {
  constexpr bool showAfterActiveDialogIsClosed = true;
  steps.Add<ConsentPopupAnimation>();
  AddEventSteps(steps, showAfterActiveDialogIsClosed);
  steps.Add<EpisodeUnlockedAnimation>(*map.CurrentMapManager);
}

// Adds the steps of the opening sequence after the start of the game, when there is no win to show.
void AddStepsAfterStart(Steps& steps, NewMapAnimationController& map) {
  steps.Add<ConsentPopupAnimation>();
  steps.Add<BoosterUnlockAnimation>(0.0f);
  steps.Add<StarChestInitialOpenAnimation>(*map.StarChestDisplay, *map.MapTutorialReference);
  steps.Add<TavoChestAnimation>(*map.TavoChestDisplay, *map.MapTutorialReference);
  steps.Add<DailyBonusTutorialAnimation>(*map.DailyBonusDisplay, *map.MapTutorialReference);
  steps.Add<SocialTutorialAnimation>(*map.CurrentMapManager);
  steps.Add<InitialDialogsAnimation>(HighestLevelWon());
  steps.Add<PurchaseRetrySuccessAnimation>();
  AddEventSteps(steps);
}

// Adds the steps of the opening sequence after a level.
void AddStepsAfterLevel(Steps& steps, NewMapAnimationController& map) {
  const float dialogDelay = ChestHelper::Instance()->StarCollectCount > 0 ? DelayAfterStars : 0;
  steps.Add<ConsentPopupAnimation>();
  steps.Add<StaticMapStarCollectAnimation>(map);
  steps.Add<BoosterUnlockAnimation>(dialogDelay);
  steps.Add<RateUsDialogAnimation>(dialogDelay, HighestLevelWon());
  steps.Add<LevelUnlockedAnimation>(*map.CurrentMapManager);
  steps.Add<TavoChestAnimation>(*map.TavoChestDisplay, *map.MapTutorialReference);
  steps.Add<DailyBonusTutorialAnimation>(*map.DailyBonusDisplay, *map.MapTutorialReference);
  steps.Add<MoreLevelsDialogAnimation>(HighestLevelWon());
  steps.Add<PurchaseRetrySuccessAnimation>();
  AddEventSteps(steps);
  steps.Add<EpisodeUnlockedAnimation>(*map.CurrentMapManager);
  steps.Add<SocialTutorialAnimation>(*map.CurrentMapManager);
  steps.Add<FacebookStatusAnimation>();
}

}  // namespace

NewMapAnimationController::Animations NewMapAnimationController::GetMapAnimations(bool isMapOpen) {
  Steps steps;
  if (isMapOpen) {
    AddStepsOnOpenMap(steps, *this);
    return std::move(steps.All);
  }
  if (CurrentMapManager->IsFirstVisitAfterStart())
    AddStepsAfterStart(steps, *this);
  else
    AddStepsAfterLevel(steps, *this);
  return std::move(steps.All);
}

}  // namespace game
