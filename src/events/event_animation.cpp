#include "events/event_animation.h"

#include "backend/network_helper.h"
#include "events/crown_rush_event_manager.h"
#include "events/event_rewards_dialog.h"
#include "events/general_event_manager.h"
#include "events/team_tournament_display.h"
#include "events/team_tournament_event_manager.h"
#include "league/star_tournament_event_manager.h"
#include "map/container_manager.h"
#include "play/map_tutorial.h"
#include "ui/dialog_manager.h"
#include "ui/on_close_callback_dialog.h"

namespace game {
namespace {

bool IsTutorialDue() {
  const TeamTournamentEventManager* event = GeneralEventManager::TeamTournament();
  return event && event->ShouldShowDisplayButton() && MapTutorial::ShouldDisplayTeamTournamentTutorial();
}

}  // namespace

void EventAnimation::ShowDialog(std::string_view name, const Completion& onComplete) {
  auto* dialog = DialogManager::Instance()->ShowDialog<OnCloseCallbackDialog>(name);
  if (!dialog) return onComplete(false);
  dialog->SetOnDialogClosedCallback(EnableTaps(onComplete));
}

bool EventAnimation::IsMapVisible() {
  return MapManager::Instance()->CurrentContainerManager->GetActivePage() == MapPage::Map;
}

// --- Crown rush ---

bool CrownRushAnimation::WillProcess() const {
  const CrownRushEventManager* event = GeneralEventManager::CrownRush();
  return event && event->ShouldShowInfoPopupAutomatically;
}

void CrownRushAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  if (!WillProcess()) return onComplete(false);
  ShowDialog("CrownRushInfoDialog", onComplete);
}

// --- Tournaments ---

// Returns the name of the dialog that is due, or an empty string if there is none. Results have to wait while
// the player is claiming another prize.
std::string_view TournamentAnimation::DueDialog() const {
  const TournamentEventManager* event = Event();
  if (!event) return {};
  const bool canClaim =
      NetworkHelper::IsThereConnection() && !EventRewardsDialog::IsOpen() && !event->IsUnknownToBackend();
  if (event->ShouldShowClaimButton() && canClaim) return _dialogs.Rewards;
  if (event->ShouldShowInfoPopup()) return _dialogs.Info;
  return event->ShouldShowAnnouncementPopup() && IsMapVisible() ? _dialogs.Announcement : std::string_view();
}

bool TournamentAnimation::WillProcess() const { return !DueDialog().empty(); }

void TournamentAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  const std::string_view due = DueDialog();
  if (due.empty()) return onComplete(false);
  if (due == _dialogs.Rewards) {
    DialogManager::Instance()->CloseAll();
    auto* dialog = DialogManager::Instance()->ShowDialog<EventRewardsDialog>(due);
    return dialog->PrepareDialog(EnableTaps(std::move(onComplete)), willMoreBeShown);
  }
  // If the disk is full, this throws an exception before the dialog opens. Otherwise the dialog would open
  // again and again.
  MarkAsShown(due);
  ShowDialog(due, onComplete);
}

// Records that the ranking or the announcement was shown. The ranking replaces the announcement.
void TournamentAnimation::MarkAsShown(std::string_view dialog) {
  if (dialog == _dialogs.Info) Event()->InfoPopupAnimationPlayed();
  Event()->AnnouncementPopupAnimationPlayed();
}

StarTournamentAnimation::StarTournamentAnimation()
    : TournamentAnimation(
          {"StarTournamentRewardsDialog", "StarTournamentInfoDialog", "StarTournamentAnnouncementDialog"}) {}

TournamentEventManager* StarTournamentAnimation::Event() const {
  return GeneralEventManager::StarTournament();
}

TeamTournamentAnimation::TeamTournamentAnimation()
    : TournamentAnimation(
          {"TeamTournamentRewardDialog", "TeamTournamentInfoDialog", "TeamTournamentAnnouncementDialog"}) {}

bool TeamTournamentAnimation::WillProcess() const {
  return IsTutorialDue() || TournamentAnimation::WillProcess();
}

// Opens the dialog that is due. The tutorial for the first tournament is never shown (see MapTutorial).
void TeamTournamentAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  if (!IsTutorialDue())
    return TournamentAnimation::Process(wasSomethingShown, willMoreBeShown, std::move(onComplete));
  MapTutorial::CompleteTeamTournamentTutorial();
  TeamTournamentEventManager& event = *GeneralEventManager::TeamTournament();
  if (event.IsUserDisabled()) return onComplete(false);
  event.InfoPopupAnimationPlayed();
  event.AnnouncementPopupAnimationPlayed();
  ShowTutorial<TeamTournamentDisplay>(onComplete);
}

TournamentEventManager* TeamTournamentAnimation::Event() const {
  return GeneralEventManager::TeamTournament();
}

}  // namespace game
