#include "map/initial_dialogs_animation.h"

#include "league/champions_league_helper.h"
#include "map/more_levels_dialog_animation.h"
#include "map/rate_us_dialog_animation.h"

namespace game {

void InitialDialogsAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (status || ChampionsLeagueHelper::IsAvailable()) return onComplete(false);
  const auto askForRating = [level = _highestLevel, onComplete](bool didShow) {
    if (didShow) return onComplete(true);
    RateUsDialogAnimation(0, level).Process(false, false, onComplete);
  };
  MoreLevelsDialogAnimation(_highestLevel).Process(false, false, Completion(askForRating));
}

}  // namespace game
