// Base class of the managers of timed events.
#pragma once

#include <cstdint>
#include <span>

#include "data/event_dao.h"

namespace game {

struct EventReminder;

// Stores the player's progress in an event, from its announcement until its prize is claimed.
// GeneralEventManager creates a manager for each event that it starts, and deletes it when the event is over.
// To add a new type of event, see general_event_manager.h.
class AbstractEventManager {
 public:
  virtual ~AbstractEventManager() = default;

  // Whether players can win a prize in this type of event without having played on this device, for example
  // through their teammates. The game then asks the server for a prize even if the event was never active on
  // this device.
  static constexpr bool CanWinUnnoticed = false;

  // The event's id on the server; 0 before the first call of ProcessData.
  int64_t EventId() const { return _event.Id.value_or(0); }
  // Seconds until the event ends, never negative.
  int64_t Duration() const;
  // An event with at most this many seconds left counts as over, unless it is a tournament. The value isn't
  // 0, because the server may still list an event that has already ended. The game then stores the current
  // time, rounded up to a whole second, as the event's end time. So the event can seem to have a second left.
  static constexpr int EndTolerance = 1;
  virtual bool IsOver() const { return Duration() <= EndTolerance; }

  // Called with a new or stored event, and again whenever that event changes. Each event has its own manager.
  virtual void ProcessData(const EventEntity& event) = 0;
  // Reloads the player's progress from the database. Called after changes were rolled back, and after the
  // database was reopened.
  virtual void ReloadState() {}
  // Whether the event blocks other events of the same type, because it is still running or its prize hasn't
  // been claimed.
  virtual bool ShouldStayActive() const { return !IsOver(); }
  // Ends the event, and usually deletes the player's progress in it.
  virtual void Reset() = 0;
  // Called when the player switches accounts. May keep the progress that is stored under the old account's
  // id, in case the player returns to that account.
  virtual void ResetAfterLogout() { Reset(); }
  // Called when the event is over or the player has turned the clock back. Resets the event and returns true.
  // Derived classes keep the event and return false if its prize can still be claimed or its result is still
  // shown.
  virtual bool TryReset() {
    Reset();
    return true;
  }

  // Whether the player is taking part in the event. Only participants are reminded of its end.
  virtual bool IsParticipating() const { return false; }
  virtual std::span<const EventReminder> Reminders() const;

  // Updates the event icons and the crowns on the map, if it is open.
  static void UpdateMapIcons();

  // Whether the event's dialog should open by itself when the map opens.
  bool ShouldShowInfoPopupAutomatically = false;
  // Whether the event's dialog has just opened by itself, or the player has just claimed the prize of a
  // tournament. The map then doesn't show the result of a Facebook login.
  bool DidShowInfoPopupAutomatically = false;
  // Called when the event's dialog opens by itself.
  void InfoPopupDisplayedAutomatically() {
    ShouldShowInfoPopupAutomatically = false;
    DidShowInfoPopupAutomatically = true;
  }

 protected:
  EventEntity _event;
};

}  // namespace game
