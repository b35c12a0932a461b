#include "map/initial_dialogs_animation.h"

#include "league/champions_league_helper.h"
#include "map/more_levels_dialog_animation.h"
#include "map/rate_us_dialog_animation.h"

namespace game {

void InitialDialogsAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  if (wasSomethingShown || ChampionsLeagueHelper::IsAvailable()) return onComplete(false);
  const auto askForRating = [highestLevel = _highestLevel, willMoreBeShown, onComplete](bool wasDialogShown) {
    RateUsDialogAnimation(0, highestLevel).Process(wasDialogShown, willMoreBeShown, onComplete);
  };
  MoreLevelsDialogAnimation(_highestLevel).Process(wasSomethingShown, willMoreBeShown, askForRating);
}

}  // namespace game
