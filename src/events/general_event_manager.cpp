#include "events/general_event_manager.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "data/reset_manager.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "events/event_state.h"
#include "events/notifications.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr const char* context = "GeneralEventManager";
constexpr int MinClockChange = 120;  // seconds

std::map<int, GeneralEventManager::Kind>& Kinds() {
  static std::map<int, GeneralEventManager::Kind> kinds;
  return kinds;
}

// Only one event of each type can be active, and the server may still list an ended event together with the
// next one. So this puts events with progress first, then events that are running or may have a prize.
void SortByPriority(std::vector<EventEntity>& events) {
  const int64_t now = engine::Clock::Current().UtcSeconds();
  std::ranges::stable_partition(events, [now](const EventEntity& event) {
    return event.EndTime > now + AbstractEventManager::EndTolerance ||
           GeneralEventManager::CanHavePrize(event);
  });
  std::ranges::stable_partition(events, GeneralEventManager::HasProgress);
}

// Returns the current time in the format in which it is stored under KeyEventDuration: as the seconds left
// until the Unix time 2^31 - 1. So the value gets larger if the clock is turned back.
int SecondsUntilLastTime() {
  return int(std::numeric_limits<int>::max() - engine::Clock::Current().UtcSeconds());
}

}  // namespace

GeneralEventManager::GeneralEventManager() {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] {
    for (const auto& [type, manager] : _eventManagers) manager->ReloadState();
  });
  ResetManager::Instance()->AccountDataDeleted.Subscribe(*this, [this](int64_t) { Reset(); });
}

void GeneralEventManager::Register(int eventType, Kind kind) { Kinds()[eventType] = std::move(kind); }

bool GeneralEventManager::CanHavePrize(const EventEntity& event) {
  const auto kind = Kinds().find(event.Type);
  return event.Eligible == 1 && kind != Kinds().end() && kind->second.CanWinUnnoticed;
}

bool GeneralEventManager::HasProgress(const EventEntity& event) {
  const auto kind = Kinds().find(event.Type);
  return kind != Kinds().end() && StoredEventId(kind->second.StateKey) == event.Id;
}

void GeneralEventManager::Init() {
  CheckDuration();
  ProcessEligibleEvents();
}

void GeneralEventManager::ProcessEligibleEvents(int eventType) {
  std::vector<EventEntity> events = _data.GetAllEligibleEvents();
  SortByPriority(events);
  const int64_t now = engine::Clock::Current().UtcSeconds();
  for (const EventEntity& event : events) {
    if (eventType != 0 && event.Type != eventType) continue;
    const bool isActive = Find(event.Type, *event.Id);
    const bool isDue = event.EndTime > now || HasProgress(event) || CanHavePrize(event);
    if (isDue && !isActive) ProcessData(event);
  }
}

// Activates the event, or passes its new data to its manager if it is already active. Replaces another event
// of the same type, unless that one has to stay active.
void GeneralEventManager::ProcessData(const EventEntity& event) {
  const auto kind = Kinds().find(event.Type);
  if (kind == Kinds().end()) return;
  const AbstractEventManager* current = Find(event.Type);
  if (current && current->EventId() != event.Id) {
    if (current->ShouldStayActive()) return;
    LogManager::Debug(LogTags::Events, "Event ({0}) is replaced by event ({1}).", current->EventId(),
                      *event.Id);
    ResetAndRemoveEvent(event.Type, current->EventId());
  }
  std::unique_ptr<AbstractEventManager>& manager = _eventManagers[event.Type];
  if (!manager) manager = kind->second.Make();
  manager->ProcessData(event);
  // From now on, CheckDuration can detect that the clock was turned back.
  if (!OnceDataHelper::Instance()->FindValue(KeyEventDuration)) StoreTime();
}

// --- End of an event ---

AbstractEventManager* GeneralEventManager::Find(int eventType, int64_t eventId) const {
  const auto found = _eventManagers.find(eventType);
  if (found == _eventManagers.end()) return nullptr;
  return eventId == 0 || found->second->EventId() == eventId ? found->second.get() : nullptr;
}

// Returns the active event of this type. If it is over, and there is neither a prize to claim nor a result to
// show, ends it and returns null.
AbstractEventManager* GeneralEventManager::FindRunning(int eventType) {
  AbstractEventManager* manager = Find(eventType);
  if (!manager || !manager->IsOver()) return manager;
  return TryResetEvent(eventType, 0) ? nullptr : manager;
}

void GeneralEventManager::RemoveManager(int eventType) {
  if (auto dropped = _eventManagers.extract(eventType))
    _removedManagers[eventType] = std::move(dropped.mapped());
}

// Ends the event even if the disk is full. Its end isn't stored then, so the event is restored at the next
// start, and ends again.
void GeneralEventManager::ResetEvent(int eventType, int64_t eventId) {
  AbstractEventManager* manager = Find(eventType, eventId);
  if (!manager) return;
  engine::RunGuarded(context, [&] { manager->Reset(); });
  RemoveManager(eventType);
}

bool GeneralEventManager::TryResetEvent(int eventType, int64_t eventId) {
  AbstractEventManager* manager = Find(eventType, eventId);
  if (!manager) return true;
  bool isOver = true;  // stays true if TryReset fails because the disk is full, as in ResetEvent
  engine::RunGuarded(context, [&] { isOver = manager->TryReset(); });
  if (isOver) RemoveManager(eventType);
  return isOver;
}

void GeneralEventManager::ResetAndRemoveEvent(int eventType, int64_t eventId) {
  ResetEvent(eventType, eventId);
  engine::RunGuarded(context, [&] { _data.RemoveEvent(eventId); });
}

// If the logout can't be stored, the events stay active, so that the next attempt to log out keeps them.
void GeneralEventManager::Reset() {
  for (const auto& [type, manager] : _eventManagers) manager->ResetAfterLogout();
  OnceDataHelper::Instance()->Remove(KeyEventDuration);
  _data.Reset();
  DatabaseManager::Instance()->AfterCommit([this] {
    for (auto& [type, manager] : std::exchange(_eventManagers, {}))
      _removedManagers[type] = std::move(manager);
  });
}

// --- Clocks that were turned back ---

void GeneralEventManager::StoreTime() {
  OnceDataHelper::Instance()->SetValue(KeyEventDuration, SecondsUntilLastTime());
}

void GeneralEventManager::SaveDuration() {
  if (OnceDataHelper::Instance()->FindValue(KeyEventDuration)) StoreTime();
}

// Ends the active events if the device's clock was turned back, because that would prolong them.
void GeneralEventManager::CheckDuration() {
  const int stored = OnceDataHelper::Instance()->FindValue(KeyEventDuration);
  const int64_t secondsTurnedBack = int64_t(SecondsUntilLastTime()) - stored;
  if (!stored || secondsTurnedBack < MinClockChange) return;
  LogManager::Warning(LogTags::Events,
                      "GeneralEventManager decided to reset events because of time difference {0} - {1}",
                      SecondsUntilLastTime(), stored);
  for (const EventEntity& event : _data.GetAllEligibleEvents())
    if (Find(event.Type, *event.Id) && TryResetEvent(event.Type, *event.Id)) _data.MarkIneligible(event);
  OnceDataHelper::Instance()->Remove(KeyEventDuration);
  AbstractEventManager::UpdateMapIcons();
}

bool GeneralEventManager::DidShowInfoPopupAutomatically() {
  bool hasOpened = false;
  if (!Instance()) return hasOpened;
  for (const auto& [type, manager] : Instance()->_eventManagers)
    hasOpened |= std::exchange(manager->DidShowInfoPopupAutomatically, false);
  return hasOpened;
}

std::vector<EventReminders> GeneralEventManager::Reminders() const {
  std::vector<EventReminders> reminders;
  for (const auto& [type, event] : _eventManagers)
    if (event->IsParticipating()) reminders.push_back({event->Duration(), event->Reminders()});
  return reminders;
}

}  // namespace game
