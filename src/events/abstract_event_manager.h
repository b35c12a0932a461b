// Base of what runs one kind of timed event.
#pragma once

#include <cstdint>
#include <span>

#include "data/event_dao.h"

namespace game {

struct EventReminder;

// Keeps what the player has reached in the event, from the moment the event is known until its prize is
// taken. The registry makes it when there is an event of its kind, and drops it with the event (see
// general_event_manager.h, which also tells how to add one).
class AbstractEventManager {
 public:
  virtual ~AbstractEventManager() = default;

  // There may be a prize in such an event although this device never took part: the server is asked about it
  // also when it has ended while others had the place.
  static constexpr bool MayHoldUnheardPrize = false;

  // The event that it runs now, by the server's id; 0 while there is none.
  int64_t EventId() const { return _event.Id.value_or(0); }
  // Seconds until it ends, never below 0.
  virtual int64_t Duration() const;
  // An event that is over has this again whenever the server still lists it.
  static constexpr int LastSecond = 1;

  // Takes over an event that is new, or that was stored before the game ended; or hears how its own event has
  // changed. It never gets another one.
  virtual void ProcessData(const EventEntity& event) = 0;
  // What was remembered of the player's state may not have been stored: what is stored counts.
  virtual void ReadAgain() {}
  // Others of its kind have to wait: it goes on, or a prize is still to be taken.
  virtual bool KeepsItsPlace() const { return Duration() > LastSecond; }
  // Forgets the event and what the player has reached in it.
  virtual void Reset() = 0;
  // Another player comes. What was stored under the id of the old one may stay for the return.
  virtual void ResetAfterLogout() { Reset(); }
  // The event is over: resets, unless the player still has to take a prize. Tells whether it did.
  virtual bool TryReset() {
    Reset();
    return true;
  }

  // The player takes part in it now, and what the device says then when it ends.
  virtual bool TakesPart() const { return false; }
  virtual std::span<const EventReminder> Reminders() const;

  // The map, if it is open, shows in its icons and crowns how things stand now.
  static void PrepareDisplays();

  // The dialog of the event is to come up by itself when the map opens; it did, during this visit.
  bool ShouldShowInfoPopupAutomatically = false;
  bool DidShowInfoPopupAutomatically = false;
  void InfoPopupDisplayedAutomatically() {
    ShouldShowInfoPopupAutomatically = false;
    DidShowInfoPopupAutomatically = true;
  }

 protected:
  EventEntity _event;
};

}  // namespace game
