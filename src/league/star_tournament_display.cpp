#include "league/star_tournament_display.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "events/general_event_manager.h"
#include "league/star_tournament_dialogs.h"
#include "league/star_tournament_event_manager.h"
#include "shell/constants.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<StarTournamentDisplay> registered{"StarTournamentDisplay"};
}

void StarTournamentDisplay::Describe(engine::Fields& fields) {
  EventDisplay::Describe(fields);
  fields("RankText", RankText);
  fields("CurrentAnimator", CurrentAnimator);
}

void StarTournamentDisplay::Prepare() {
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event || !event->ShouldShowDisplayButton()) return Hide();
  const bool hasPlace = event->Status() > TournamentEventManager::StatusOpen;
  RankText->SetText(hasPlace ? std::to_string(event->Rank()) : "");
  // Once the prize has been claimed, the tournament is shown as finished, even if the server still lists it.
  Show(event->IsClaimed() ? 0 : event->Duration(), true);
}

void StarTournamentDisplay::PlayStarCollectAnimation(int starCount) {
  if (starCount <= 0 || !Host().Active() || SecondsLeft() == 0) return;
  engine::CallLater(*CurrentAnimator, Constants::PointFiveSeconds,
                    [this] { CurrentAnimator->Play("StarTournamentMapIconStarCollectAnimation"); });
}

void StarTournamentDisplay::OnClick() {
  if (!IsOnline()) return;
  const StarTournamentEventManager* event = GeneralEventManager::StarTournament();
  if (!event) return Prepare();
  if (event->Duration() == 0)
    OpenResult(*event);
  else if (event->Status() >= TournamentEventManager::StatusJoined)
    OpenDialog("StarTournamentInfoDialog");
  else if (event->IsThrottled())
    ToastManager::ShowTerm("Error_Connection");
  else
    OpenDialog("StarTournamentAnnouncementDialog");
}

void StarTournamentDisplay::OpenResult(const StarTournamentEventManager& event) {
  if (event.IsClaimed()) {
    OpenDialog("StarTournamentResultDialog");
    return;
  }
  auto* rewards = MapDisplay::OpenDialog<StarTournamentRewardsDialog>("StarTournamentRewardsDialog");
  if (rewards) rewards->ShouldCallGetEventsCommand = true;  // the next tournament may have begun
}

}  // namespace game
