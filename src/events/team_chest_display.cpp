#include "events/team_chest_display.h"

#include <utility>

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/fast_properties_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "events/general_event_manager.h"
#include "events/team_chest_commands.h"
#include "events/team_chest_dialogs.h"
#include "events/team_chest_event_manager.h"
#include "play/map_tutorial.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<TeamChestDisplay> registered{"TeamChestDisplay"};

bool IsInTeam() { return FastPropertiesHelper::Instance()->IsInSocialTeam(); }

}  // namespace

void TeamChestDisplay::Describe(engine::Fields& fields) {
  EventDisplay::Describe(fields);
  fields("TimeLeft", TimeLeft);
  fields("OpenText", OpenText);
  fields("CollectContainer", CollectContainer);
  fields("ChestAnimation", ChestAnimation);
  fields("Plate", Plate);
  fields("ChestBackgroundOnCounting", ChestBackgroundOnCounting);
  fields("ChestBackgroundOnOpen", ChestBackgroundOnOpen);
}

void TeamChestDisplay::Prepare() {
  _hideDelay.Kill();
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (!event) return Hide();
  const int state = event->TeamChestDisplayState();
  const bool isFull = state == TeamChestEventManager::DisplayStatusSucceed;
  const bool isBeingFilled = state == TeamChestEventManager::DisplayStatusOpen;
  ShowFull(isFull);
  Show(isBeingFilled ? event->Duration() : 0);
  if (isFull) return;  // stays until the player opens it
  _hideDelay = engine::CallLater(*this, float(event->ExtendedDuration()), [this] { Hide(); });
}

void TeamChestDisplay::ShowFull(bool isFull) {
  Plate->Picture = isFull ? ChestBackgroundOnOpen : ChestBackgroundOnCounting;
  ChestAnimation->SetActive(isFull);
  OpenText->SetActive(isFull);
  CollectContainer->SetActive(!isFull);
  TimeLeft->SetActive(!isFull);
}

void TeamChestDisplay::OnFinished() { RearrangeIcons(); }

bool TeamChestDisplay::CanBeSwapped() const { return TimeLeft->Active() && SecondsLeft() == 0; }

void TeamChestDisplay::OnClick() {
  if (!IsInTeam()) {
    OpenDialog("TeamChestJoinTeamDialog");
    return;
  }
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (!event)
    Prepare();
  else if (event->ChestEntity())
    OpenDialog("TeamChestInfoDialog");
  else
    RequestChest(event->EventId());
}

// Requests the state of the team's chest, then shows it in a dialog. The state can be missing on a new phone,
// or after a lost response.
void TeamChestDisplay::RequestChest(int64_t eventId) {
  if (!NetworkHelper::IsThereConnection()) return ToastManager::ShowTerm("TeamChestNoInternet");
  if (std::exchange(_isRequestPending, true)) return;
  const int64_t team = UserIdHelper::Instance()->TeamId();
  BackendCaller::Send<TcGetStatusCommand>(team, eventId, [self = engine::Ref(*this)] {
    if (!self) return;
    self->_isRequestPending = false;
    const TeamChestEventManager* event = GeneralEventManager::TeamChest();
    if (!event || !event->ChestEntity()) return ToastManager::ShowTerm("Error_TryAgain");
    if (!DialogManager::AreThereActiveDialogs()) self->OpenDialog("TeamChestInfoDialog");
  });
}

// --- Dialogs that open by themselves ---

bool TeamChestAnimation::WillProcess() const {
  const TeamChestEventManager* event = GeneralEventManager::TeamChest();
  if (!event || !event->ShouldShowInfoPopupAutomatically) return false;
  // A chest that wasn't filled in time is no news to a player who reaches the minimum level after the event.
  const bool isClosed =
      event->IsOver() && event->TeamChestDisplayState() == TeamChestEventManager::DisplayStatusFinished;
  if (isClosed) return false;
  // The dialog shows the state of the team's chest. If that hasn't arrived yet, the dialog opens afterwards.
  return IsInTeam() ? event->ChestEntity().has_value() : IsMapVisible();
}

// Opens a dialog about the chest. The tutorial for the first chest is never shown (see MapTutorial).
void TeamChestAnimation::Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) {
  if (!WillProcess()) return onComplete(false);
  TeamChestEventManager& event = *GeneralEventManager::TeamChest();
  event.InfoPopupDisplayedAutomatically();
  if (MapTutorial::ShouldDisplayTeamChestTutorial()) {
    MapTutorial::CompleteTeamChestTutorial();
    return ShowTutorial<TeamChestDisplay>(onComplete);
  }
  if (!IsInTeam()) return ShowDialog("TeamChestJoinTeamDialog", onComplete);
  ShowDialog("TeamChestInfoDialog", onComplete);
  if (auto* dialog = dynamic_cast<TeamChestInfoDialog*>(DialogManager::GetActiveDialog()))
    dialog->Prepare(willMoreBeShown);
}

}  // namespace game
