// Registry of the timed events that are currently active.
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

// Holds a manager for each active event. Owned by GameRun.
//
// Only one event of each type can be active. It stays active until it is over and its prize has been claimed.
// Other events of the same type wait until then. They are checked again whenever the server sends its list.
//
// The course of an event:
// 1. When the map opens, CommandManager::SendGameStartCommands requests the server's list of events, and the
//    player's state in the star tournament and in team events that are already active (event_commands.cpp).
// 2. EventDataHelper::UpdateEventsFromBackend stores the list, and ends events that it no longer contains.
// 3. ProcessEligibleEvents activates new events. ProcessData creates their managers.
// 4. RequestEventStates (event_commands.cpp) requests what is still unknown about the player's team. Then the
//    map opens the dialogs that are due (EventAnimation).
// 5. Wins add crowns, and stars to the team chest (LevelListener in the source files of the managers). In
//    tournaments, the server counts the stars and sends the ranking (UpdateFromBackend).
// 6. When a tournament ends, its icon starts again with step 1 (EventDisplay::Finish). If the player has
//    taken part, the dialog with the results opens in step 4.
// 7. The player claims the prize in that dialog (EventRewardsDialog::Claim), or opens the full team chest in
//    TeamChestDialog. Both call ClaimRewards of the event's manager.
// 8. When the result is no longer shown, the next function that asks for the event removes its manager
//    (FindRunning). The manager of a claimed star tournament is removed by AddStCommands.
//
// To add a new type, derive a class from AbstractEventManager and register it in its source file, with the
// key under which its state is stored (event_state.h):
//   const RegisterEventManager<CoinHuntEventManager> registered{CoinHuntEventManager::Type, KeyCoinHunt};
// Other code gets the manager from Running<CoinHuntEventManager>(CoinHuntEventManager::Type). Store its state
// with event_state.h, and pay its prize with prize_claim.h and an EventRewardsDialog. Add its requests to
// event_commands.cpp. If it is played in teams, also handle it where the player joins or leaves a team
// (social/team_change.cpp). Derive its map icon from EventDisplay. To show news about the event when the map
// opens, derive a step of the opening sequence from EventAnimation.
class GeneralEventManager : public engine::Object, public engine::SingleInstance<GeneralEventManager> {
 public:
  // Event types, as numbered by the server.
  static constexpr int CROWN_RUSH = 1, TEAM_CHEST = 3, STAR_TOURNAMENT = 4, TEAM_TOURNAMENT = 6;

  GeneralEventManager();

  // Return the manager of the active event of each type, or null. Asking for an event that is over removes
  // its manager. But as long as a prize can still be claimed or the result is still shown, the manager stays,
  // and Duration() returns 0. Don't store the returned pointer, because any later call may remove the
  // manager. Defined in the source files of the managers.
  static CrownRushEventManager* CrownRush();
  static TeamChestEventManager* TeamChest();
  static StarTournamentEventManager* StarTournament();
  static TeamTournamentEventManager* TeamTournament();
  template <class T>
  static T* Running(int eventType) {
    return Instance() ? static_cast<T*>(Instance()->FindRunning(eventType)) : nullptr;
  }

  // Resumes the stored events. Called when the game starts.
  void Init();
  // Passes a new or changed event to its manager, unless another event of its type is active. Ignores unknown
  // types.
  void ProcessData(const EventEntity& event);
  // Activates the stored events of this type, or of all types if `eventType` is 0. Only one event of each
  // type can be active. Events in which the player has already made progress are preferred.
  void ProcessEligibleEvents(int eventType = 0);

  // End the event with this id, or the active event of this type if the id is 0. TryResetEvent keeps an event
  // whose prize can still be claimed or whose result is still shown, and then returns false.
  // ResetAndRemoveEvent also deletes the stored event, so it needs the id.
  void ResetEvent(int eventType, int64_t eventId);
  bool TryResetEvent(int eventType, int64_t eventId);
  void ResetAndRemoveEvent(int eventType, int64_t eventId);
  // Called when the player switches accounts. Ends all events, but keeps the player's progress in case they
  // return.
  void Reset();

  // Detect that the player has turned the clock back, which would prolong events. SaveDuration stores the
  // time when the game goes to the background. If the clock is at least two minutes behind the stored time
  // when the game returns to the foreground, CheckDuration ends all active events except those that
  // TryResetEvent keeps.
  void SaveDuration();
  void CheckDuration();

  // Returns whether the dialog of an event has opened by itself since the last call.
  static bool DidShowInfoPopupAutomatically();
  // Returns the notifications about events in which the player takes part.
  std::vector<EventReminders> Reminders() const;

  // Properties of a type of event, which are known even without an active event.
  struct Kind {
    StoredKey StateKey;
    bool CanWinUnnoticed;
    std::function<std::unique_ptr<AbstractEventManager>()> Make;
  };
  static void Register(int eventType, Kind kind);
  // Whether the player may have won a prize in this event without playing on this device. If so, the game has
  // to ask the server for a prize, even if the event was never active on this device.
  static bool CanHavePrize(const EventEntity& event);
  // Whether the stored progress of the current player belongs to this event.
  static bool HasProgress(const EventEntity& event);

  // Returns the manager of the active event of this type, or null if there is none or its id isn't `eventId`.
  // With 0, any id matches.
  AbstractEventManager* Find(int eventType, int64_t eventId = 0) const;

 private:
  AbstractEventManager* FindRunning(int eventType);
  void RemoveManager(int eventType);
  void StoreTime();

  EventDataHelper _data;
  // Managers of ended events are kept until the next event of the same type ends, because one of their
  // functions may have caused the end and may still be running.
  std::map<int, std::unique_ptr<AbstractEventManager>> _eventManagers, _removedManagers;
};

template <class T>
struct RegisterEventManager {
  RegisterEventManager(int eventType, StoredKey state) {
    GeneralEventManager::Register(eventType,
                                  {state, T::CanWinUnnoticed, [] { return std::make_unique<T>(); }});
  }
};

}  // namespace game
