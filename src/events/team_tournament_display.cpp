#include "events/team_tournament_display.h"

#include "board/level_builder.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_event_manager.h"
#include "map/moves_in_beat.h"
#include "shell/constants.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<TeamTournamentDisplay> registered{"TeamTournamentDisplay"};

const char* DialogFor(const TeamTournamentEventManager& event) {
  switch (event.Status()) {
    case TournamentEventManager::StatusJoined:
      return "TeamTournamentInfoDialog";
    case TournamentEventManager::StatusOver:
      return event.ExtraTime() ? "TeamTournamentInfoDialog" : "TeamTournamentRewardDialog";
    default:
      return "TeamTournamentAnnouncementDialog";
  }
}

}  // namespace

void TeamTournamentDisplay::Describe(engine::Fields& fields) {
  EventDisplay::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("Hops", Hops);
}

void TeamTournamentDisplay::Prepare() {
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event || !event->ShouldShowDisplayButton()) return Hide();
  Show(event->Duration(), true);
  // After a win, the stars of the icon start hopping only when the stars from the level have arrived.
  Hops->SetEnabled(event->Duration() > 0 && !LevelBuilder::LastLevel->MovedToNextLevel);
}

void TeamTournamentDisplay::OnFinished() { RearrangeIcons(); }

bool TeamTournamentDisplay::CanBeSwapped() const { return SecondsLeft() == 0; }

void TeamTournamentDisplay::PlayStarCollectAnimation(int) {
  if (!Host().Active() || SecondsLeft() == 0) return;
  engine::CallLater(*CurrentAnimator, Constants::PointFiveSeconds, [this] {
    Hops->SetEnabled(true);
    CurrentAnimator->Play("TeamTournamentCollectAnimation2");
  });
}

void TeamTournamentDisplay::OnClick() {
  if (!IsOnline()) return;
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  if (!event) return Prepare();
  if (event->IsThrottled()) return ToastManager::ShowTerm("Error_Connection");
  OpenDialog(DialogFor(*event));
}

}  // namespace game
