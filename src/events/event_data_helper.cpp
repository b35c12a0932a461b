#include "events/event_data_helper.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "data/database_manager.h"
#include "data/level_helper.h"
#include "data/transaction.h"
#include "data/user_id_helper.h"
#include "engine/clock.h"
#include "engine/format.h"
#include "events/general_event_manager.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "wire/event_messages.h"

namespace game {
namespace {

constexpr int64_t MaxEndTime = 3'500'000'000;  // in 2080; the seconds until then fit into an int
constexpr int64_t MinEndChange = 5;  // seconds; smaller changes of an event's end are due to the network

// Bits of an event's filter. An event is meant for players whose payments and platform are both in the
// filter.
constexpr int NeverPaid = 1, HasPaid = 2, OnIOS = 4, OnAndroid = 8;
constexpr int Platform = (Constants::IsIOS ? OnIOS : 0) | (Constants::IsAndroid ? OnAndroid : 0);

// Returns the end time of an event from the duration that the server has sent. The server rounds the duration
// down, so the current time is rounded up. Otherwise the game would often ask for the result too early.
int64_t CalculateEndTime(int64_t duration) {
  const int64_t now = (engine::Clock::Current().UtcMilliseconds() + 999) / 1000;
  return duration > MaxEndTime - now ? MaxEndTime : now + std::max<int64_t>(duration, 0);
}

// Whether the event has ended but is still active, for example because there is a prize to claim. If only the
// end time of such an event has changed, the change is ignored.
bool IsEndedButActive(const EventEntity& stored, const wire::EventData& event) {
  return event.duration <= 0 && stored.EndTime <= engine::Clock::Current().UtcSeconds() &&
         GeneralEventManager::Instance()->Find(event.type, event.id);
}

bool IsThereAnyChange(const std::optional<EventEntity>& stored, const wire::EventData& event) {
  if (!stored || stored->Version != event.version) return true;
  if (stored->Eligible != 1 || IsEndedButActive(*stored, event)) return false;
  return std::abs(CalculateEndTime(event.duration) - stored->EndTime) > MinEndChange;
}

bool IsWithin(int value, int min, int max) { return value >= min && (max == 0 || value <= max); }

}  // namespace

void EventDataHelper::UpdateEventsFromBackend(const std::vector<wire::EventData>& events) {
  Transaction changes(*DatabaseManager::Instance());
  for (const wire::EventData& event : events) {
    const auto stored = _dao.FindByPrimaryKey(event.id);
    if (IsThereAnyChange(stored, event)) Store(event, stored);
  }
  EndUnlistedEvents(events);
  changes.Commit();
  // Starts events only now: with a full disk, an active event that isn't stored would miss its end.
  Transaction starts(*DatabaseManager::Instance());
  GeneralEventManager::Instance()->ProcessEligibleEvents();
  starts.Commit();
  AbstractEventManager::UpdateMapIcons();
}

void EventDataHelper::Store(const wire::EventData& event, const std::optional<EventEntity>& stored) {
  LogManager::Debug(LogTags::Events, "New or updated event ({0}) will be stored.", event.id);
  EventEntity row{{event.id}};
  row.Type = event.type;
  row.EndTime = CalculateEndTime(event.duration);
  row.MinLevel = event.minLevel;
  row.MaxLevel = event.maxLevel;
  row.Filter = event.filter;
  row.Version = event.version;
  // If the event's version hasn't changed, the player stays eligible, even if their level is no longer in the
  // event's range.
  row.Eligible = (stored && stored->Version == event.version) || IsEligible(event);
  row.Data = event.data.value_or("");
  if (stored)
    _dao.UpdateEntity(row);
  else
    _dao.CreateEntity(row);
  if (row.Eligible) NotifyManager(row);
}

void EventDataHelper::MarkIneligible(EventEntity event) {
  event.Eligible = 0;
  _dao.DeleteEntity(*event.Id);  // no update, because some events have already deleted their row
  _dao.CreateEntity(event);
}

void EventDataHelper::NotifyManager(const EventEntity& row) {
  GeneralEventManager& managers = *GeneralEventManager::Instance();
  if (managers.Find(row.Type, *row.Id)) managers.ProcessData(row);
}

// Ends events that the server no longer lists, and events that are no longer meant for this player.
void EventDataHelper::EndUnlistedEvents(const std::vector<wire::EventData>& listed) {
  for (const EventEntity& row : _dao.FindAll()) {
    const bool isListed = std::ranges::find(listed, row.Id, &wire::EventData::id) != listed.end();
    if (!isListed)
      EndEvent(row);
    else if (row.Eligible != 1)
      GeneralEventManager::Instance()->ResetEvent(row.Type, *row.Id);
  }
}

// Ends the event, even if it was announced to last longer. Keeps it stored as long as there may be a prize to
// claim or a result to show.
void EventDataHelper::EndEvent(EventEntity row) {
  if (const int64_t now = engine::Clock::Current().UtcSeconds(); row.EndTime > now) {
    row.EndTime = now;
    _dao.UpdateEntity(row);
    NotifyManager(row);
  }
  GeneralEventManager& managers = *GeneralEventManager::Instance();
  if (!managers.Find(row.Type, *row.Id)) {
    if (GeneralEventManager::CanHavePrize(row)) return;  // it has to become active before a claim
    // If the disk was full when the game started, the event may be inactive although there is a prize to
    // claim.
    if (GeneralEventManager::HasProgress(row)) managers.ProcessData(row);
  }
  const bool isOver = managers.TryResetEvent(row.Type, *row.Id);
  LogManager::Debug(LogTags::Events, isOver ? "Event ({0}) will be removed." : "Event ({0}) will be kept.",
                    *row.Id);
  if (isOver) RemoveEvent(*row.Id);
}

bool EventDataHelper::IsEligible(const wire::EventData& event) {
  const int clientVersion = engine::ToNumber<int>(Constants::ClientVersion).value_or(0);
  if (!IsWithin(clientVersion, event.minClientVersion, event.maxClientVersion)) return false;
  // The icon of the star tournament has to appear as soon as the player reaches the minimum level, so the
  // level isn't checked here.
  const int level = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
  const bool hasLevel =
      event.type == GeneralEventManager::STAR_TOURNAMENT || IsWithin(level, event.minLevel, event.maxLevel);
  const int payer = UserIdHelper::Instance()->IsPaidUser ? HasPaid : NeverPaid;
  return hasLevel && (event.filter & Platform) && (event.filter & payer);
}

}  // namespace game
