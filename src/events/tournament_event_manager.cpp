#include "events/tournament_event_manager.h"

#include <algorithm>

#include "data/database_manager.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "engine/clock.h"
#include "engine/record.h"
#include "events/event_state.h"
#include "events/general_event_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr int64_t forgottenAfter = 24 * 60 * 60;  // seconds

// An event as it is kept for the player's return, with its columns by name.
template <class Fields, class Event>
void DescribeKept(Fields& fields, Event& event) {
  fields("Type", event.Type);
  fields("MinLevel", event.MinLevel);
  fields("MaxLevel", event.MaxLevel);
  fields("Version", event.Version);
  fields("Eligible", event.Eligible);
  fields("Data", event.Data);
  fields("Filter", event.Filter);
}

// Numbers of 64 bits travel as texts.
std::string Written(const EventEntity& event) {
  engine::Value written = engine::Value::Object();
  written.Set("Id", std::to_string(event.Id.value_or(0)));
  written.Set("EndTime", std::to_string(event.EndTime));
  const auto write = [&](const char* name, const auto& value) { written.Set(name, value); };
  DescribeKept(write, event);
  return written.Text();
}

EventEntity ReadKept(const std::string& text) {
  const engine::Value written = engine::Value::Parse(text);
  engine::Record record(written, "event");
  EventEntity event;
  DescribeKept(record, event);
  const auto number = [&](const char* name) {
    std::string digits;
    record(name, digits);
    return StoredNumber<int64_t>(digits);
  };
  event.Id = number("Id");
  event.EndTime = number("EndTime");
  return event;
}

}  // namespace

// --- Events come and go ---

void TournamentEventManager::ProcessData(const EventEntity& event) {
  if (EventId() != 0 && EventId() != event.Id) {
    if (IsWaitingForClaim()) return;
    LogManager::Debug(LogTags::Events, "{0} will remove old ({1}) event.", _kind.Key, EventId());
    EventDataHelper::Instance()->RemoveEvent(EventId());
    Reset();
  }
  _event = event;
  LogManager::Debug(LogTags::Events, "{0} processed event for id={1}", _kind.Key, EventId());
  _userKey = UserKey(_kind.Key);
  ParseState();
}

void TournamentEventManager::ParseState() {
  ClearState();
  _isThrottled = _isAnnouncementDue = false;
  const std::vector<int64_t*> fields = StoredFields();
  const auto stored = ReadEventState(_userKey, fields.size() + 1);
  if (stored && !stored->empty()) {
    for (size_t i = 0; i < fields.size(); ++i) *fields[i] = (*stored)[i + 1];
    if (stored->front() == EventId() || IsWaitingForClaim()) {
      const auto unseen = SimpleDbPropertyDao::Instance()->FindValueByKey(AnnouncementKey());
      _isAnnouncementDue = _status <= StatusOpen && StoredNumber<int64_t>(unseen) == EventId();
      return;
    }
    ClearState();
  }
  _isAnnouncementDue = !stored || !stored->empty();
  if (_isAnnouncementDue)
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(AnnouncementKey(), std::to_string(EventId()));
  PersistState();
}

void TournamentEventManager::ClearState() {
  for (int64_t* field : StoredFields()) *field = 0;
}

void TournamentEventManager::PersistState() {
  std::vector<int64_t> numbers{EventId()};
  for (const int64_t* field : StoredFields()) numbers.push_back(*field);
  const std::string text = WriteEventState(_userKey, numbers);
  SimpleDbPropertyDao::Instance()->DeleteByKey(UnknownKey());
  LogManager::Debug(LogTags::Events, "{0} state is persist as {1} for key {2}.", _kind.Key, text, _userKey);
  PrepareDisplays();
}

void TournamentEventManager::Reset() {
  LogManager::Debug(LogTags::Events, "{0} is reset.", _kind.Key);
  for (const std::string& key : {_userKey, ClaimKey(), AnnouncementKey(), UnknownKey()})
    SimpleDbPropertyDao::Instance()->DeleteByKey(key);
}

// --- The player leaves, and comes back ---

void TournamentEventManager::ResetAfterLogout() {
  LogManager::Debug(LogTags::Events, "{0} existing event will be stored as temp.", _kind.Key);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(std::string(_kind.TempKey) + _userKey,
                                                            Written(_event));
}

// One that can't be used is forgotten: it would fail each time.
void TournamentEventManager::InsertTempEvents(const Kind& kind) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const std::string key = std::string(kind.TempKey) + UserKey(kind.Key);
  const auto kept = properties.FindValueByKey(key);
  if (!kept) return;
  LogManager::Debug(LogTags::Events, "{0} temp event will be stored into actual events table.", kind.Key);
  properties.DeleteByKey(key);
  try {
    EventDataHelper::Instance()->CreateEventEntity(ReadKept(*kept));
  } catch (const std::exception& error) {
    LogManager::Warning(LogTags::Events, "{0} exception on restoring temp events. {1}", kind.Key,
                        error.what());
  }
  GeneralEventManager::Instance()->ProcessEligibleEvents(kind.EventType);
}

// --- The prize ---

// The prize and the state change together. Who was refused what the server calls taken, doesn't ask again.
std::function<void(bool, bool)> TournamentEventManager::Claiming(std::function<void(bool)> onClaimed) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(ClaimKey(), std::to_string(EventId()));
  return
      [type = _kind.EventType, id = EventId(), key = ClaimKey(), onClaimed](bool success, bool isAnswered) {
        Transaction changes(*DatabaseManager::Instance());
        onClaimed(success);
        if (success || isAnswered) SimpleDbPropertyDao::Instance()->DeleteByKey(key);
        auto* event = static_cast<TournamentEventManager*>(GeneralEventManager::Instance()->Find(type, id));
        if (success && event) event->UpdateStateAsClaimed();
        changes.Commit();
      };
}

bool TournamentEventManager::IsTaken(bool serverSaysSo) const {
  const auto asked = SimpleDbPropertyDao::Instance()->FindValueByKey(ClaimKey());
  return serverSaysSo && StoredNumber<int64_t>(asked) != EventId();
}

bool TournamentEventManager::IsUnknown() const {
  return SimpleDbPropertyDao::Instance()->KeyExists(UnknownKey());
}

void TournamentEventManager::UnknownToBackend() {
  if (Duration() > 0 || !IsWaitingForClaim()) return;
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const int64_t now = engine::Clock::Current().UtcSeconds();
  const auto since = properties.FindValueByKey(UnknownKey());
  if (!since) return properties.UpdateOrCreateValueByKey(UnknownKey(), std::to_string(now));
  if (now - StoredNumber<int64_t>(since) < forgottenAfter) return;
  GeneralEventManager& events = *GeneralEventManager::Instance();
  events.ResetAndRemoveEvent(_kind.EventType, EventId());
  events.ProcessEligibleEvents(_kind.EventType);
  PrepareDisplays();
}

// --- Dialogs that come up by themselves ---

void TournamentEventManager::InfoPopupAnimationPlayed() {
  _isInfoDue = false;
  DidShowInfoPopupAutomatically = true;
}

void TournamentEventManager::AnnouncementPopupAnimationPlayed() {
  _isAnnouncementDue = false;
  DidShowInfoPopupAutomatically = true;
  SimpleDbPropertyDao::Instance()->DeleteByKey(AnnouncementKey());
}

}  // namespace game
