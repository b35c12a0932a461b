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
constexpr int64_t together = 5;  // seconds
}

void EventDisplay::Describe(engine::Fields& fields) {
  MapDisplay::Describe(fields);
  fields.Action("OnClick", [this] { OnClick(); });
}

void EventDisplay::Show(int64_t secondsLeft, bool asksServerAtEnd) {
  _asksServerAtEnd = asksServerAtEnd && secondsLeft > 0;
  Host().Get<Countdown>()->Start(secondsLeft, [this] { Finish(); });
  Host().SetActive(true);
}

int64_t EventDisplay::SecondsLeft() const { return Host().Get<Countdown>()->SecondsLeft(); }

// Of several events that end together, the last one asks for all.
void EventDisplay::Finish() {
  OnFinished();
  if (!std::exchange(_asksServerAtEnd, false)) return;
  for (const EventDisplay* other : Host().Parent()->GetAllBelow<EventDisplay>())
    if (other->_asksServerAtEnd && other->SecondsLeft() <= together) return;
  engine::CallLater(Constants::OneSecond, CommandManager::SendGameStartCommands).SetTarget(*this);
}

// An end that nobody saw is told by the commands of the return.
void EventDisplay::OnPause(bool paused) {
  if (!paused && SecondsLeft() == 0) _asksServerAtEnd = false;
}

bool EventDisplay::IsOnline() {
  if (NetworkHelper::IsThereConnection()) return true;
  ToastManager::Say("NoInternetConnection");
  return false;
}

}  // namespace game
