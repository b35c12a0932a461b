// The timed events that run now.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "data/keys.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "events/abstract_event_manager.h"
#include "events/event_data_helper.h"

namespace game {

struct EventReminders;
class CrownRushEventManager;
class StarTournamentEventManager;
class TeamChestEventManager;
class TeamTournamentEventManager;

// The registry: one manager for each kind of event that runs. Owned by the run of the game.
//
// Of several events of a kind, the first one keeps the place until it is over and its prize is taken. The
// others wait, and are offered the place after each list of the server.
//
// A new kind is a class derived from AbstractEventManager that registers itself in its source file, with the
// key of its state (event_state.h):
//   const RegisterEventManager<CoinHuntEventManager> registered{CoinHuntEventManager::Type, KeyCoinHunt};
// Others find it by Running<CoinHuntEventManager>(CoinHuntEventManager::Type). What it stores goes through
// event_state.h, its prize through prize_claim.h and an EventRewardsDialog; what it asks the server stands in
// event_commands.cpp. Its icon is an EventDisplay, its step on the map an EventAnimation.
class GeneralEventManager : public engine::Object, public engine::SingleInstance<GeneralEventManager> {
 public:
  // The server's numbers.
  static constexpr int CROWN_RUSH = 1, TEAM_CHEST = 3, STAR_TOURNAMENT = 4, TEAM_TOURNAMENT = 6;

  GeneralEventManager();
  ~GeneralEventManager();

  // The event of that kind that concerns the player now, or none. It is asked for each time anew: an event
  // whose time is up ends with the first question, unless a prize still waits; then its Duration is 0.
  static CrownRushEventManager* CrownRush();
  static TeamChestEventManager* TeamChest();
  static StarTournamentEventManager* StarTournament();
  static TeamTournamentEventManager* TeamTournament();
  template <class T>
  static T* Running(int eventType) {
    return Instance() ? static_cast<T*>(Instance()->FindRunning(eventType)) : nullptr;
  }

  // Goes on with the events that are stored. Called once, when the player's data is up to date.
  void Init();
  // An event has come or changed: its manager hears of it, unless another one of its kind has the place.
  // Kinds that nobody knows are left alone.
  void ProcessData(const EventEntity& event);
  // Offers the place to what is stored of that kind, or of all; first to what the player has begun.
  void ProcessEligibleEvents(int eventType = 0);

  // Ends the event with that id, or whichever of that kind runs (0). TryResetEvent leaves one alone whose
  // prize still waits, and tells whether none is left.
  void ResetEvent(int eventType, int64_t eventId);
  bool TryResetEvent(int eventType, int64_t eventId);
  void ResetAndRemoveEvent(int eventType, int64_t eventId);
  // Forgets all events; what the player has reached in them is kept for the return.
  void Reset();

  // Notes the time when the game is put away. A clock that stands two minutes before that later on was turned
  // back, which would make events longer: they are closed for the player.
  void SaveDuration();
  void CheckDuration();

  // Whether the dialog of an event has come up by itself since this was asked last.
  static bool DidShowInfoPopupAutomatically();
  // What the device may say of those in which the player takes part, and of the league.
  std::vector<EventReminders> Reminders() const;

  // What is known of a kind before there is an event of it.
  struct Kind {
    StoredKey State;
    bool MayHoldUnheardPrize;
    std::function<std::unique_ptr<AbstractEventManager>()> Make;
  };
  static void Register(int eventType, Kind kind);
  // Whether the server is to be asked about an event that has ended before it had the place.
  static bool MayHoldPrize(const EventEntity& event);

  // The manager of that kind, if it runs this event, or any (0).
  AbstractEventManager* Find(int eventType, int64_t eventId = 0) const;

 private:
  AbstractEventManager* FindRunning(int eventType);
  void Drop(int eventType);
  void StampDuration();

  EventDataHelper _data;
  // One that ended lives on until the next of its kind ends: it may be in the middle of what ended it.
  std::map<int, std::unique_ptr<AbstractEventManager>> _eventManagers, _ended;
};

template <class T>
struct RegisterEventManager {
  RegisterEventManager(int eventType, StoredKey state) {
    GeneralEventManager::Register(eventType,
                                  {state, T::MayHoldUnheardPrize, [] { return std::make_unique<T>(); }});
  }
};

}  // namespace game
