#include "events/event_display.h"

#include <utility>

#include "backend/command_manager.h"
#include "backend/network_helper.h"
#include "engine/fields.h"
#include "engine/tween.h"
#include "shell/constants.h"
#include "ui/countdown.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
constexpr int64_t SharedRequestSeconds = 5;  // events that end within this number of seconds share a request
}

void EventDisplay::Describe(engine::Fields& fields) {
  MapDisplay::Describe(fields);
  fields.Action("OnClick", [this] { OnClick(); });
}

void EventDisplay::Show(int64_t secondsLeft, bool requestsEventsAtEnd) {
  _requestsEventsAtEnd = requestsEventsAtEnd && secondsLeft > 0;
  Host().Get<Countdown>()->Start(secondsLeft, [this] { Finish(); });
  Host().SetActive(true);
}

int64_t EventDisplay::SecondsLeft() const { return Host().Get<Countdown>()->SecondsLeft(); }

// Called when the countdown has ended. If several events end at about the same time, only one of their icons
// requests the next events.
void EventDisplay::Finish() {
  OnFinished();
  if (!std::exchange(_requestsEventsAtEnd, false)) return;
  for (const EventDisplay* other : Host().Parent()->GetAllInChildren<EventDisplay>())
    if (other->_requestsEventsAtEnd && other->SecondsLeft() <= SharedRequestSeconds) return;
  engine::CallLater(*this, Constants::OneSecond, CommandManager::SendGameStartCommands);
}

// If an event has ended while the game was in the background, the icon doesn't request the next events,
// because the game does that anyway when it returns to the foreground.
void EventDisplay::OnPause(bool paused) {
  if (!paused && SecondsLeft() == 0) _requestsEventsAtEnd = false;
}

bool EventDisplay::IsOnline() {
  if (NetworkHelper::IsThereConnection()) return true;
  ToastManager::ShowTerm("NoInternetConnection");
  return false;
}

}  // namespace game
