#include "events/tournament_event_manager.h"

#include <algorithm>

#include "data/database_manager.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "engine/record.h"
#include "events/event_state.h"
#include "events/general_event_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Fields of an event that are stored when the player switches to another account, so that the event can be
// restored when they return.
constexpr auto eventFields = [](auto& fields, auto& event) {
  fields("Id", event.Id);
  fields("EndTime", event.EndTime);
  fields("Type", event.Type);
  fields("MinLevel", event.MinLevel);
  fields("MaxLevel", event.MaxLevel);
  fields("Version", event.Version);
  fields("Eligible", event.Eligible);
  fields("Data", event.Data);
  fields("Filter", event.Filter);
};

}  // namespace

// --- New and stored events ---

void TournamentEventManager::ProcessData(const EventEntity& event) {
  _event = event;
  LogManager::Debug(LogTags::Events, "{0} processed event for id={1}", _kind.Key, EventId());
  _userKey = UserKey(_kind.Key);
  LoadState();
}

// Restores the player's state in this event. If none is stored, the event is new, so its announcement becomes
// due. If the stored state is damaged, the announcement may already have been shown, so it isn't repeated.
void TournamentEventManager::LoadState() {
  ClearState();
  _isThrottled = _isAnnouncementDue = false;
  const EventState stored = ReadEventState(_userKey, StoredFields().size() + 1);
  if (RestoreState(stored.Numbers)) {
    const auto unannouncedId = SimpleDbPropertyDao::Instance()->FindValueByKey(AnnouncementKey());
    _isAnnouncementDue = _status <= StatusOpen && NumberOrZero<int64_t>(unannouncedId) == EventId();
    return;
  }
  ClearState();  // RestoreState may have loaded the state of another event
  _isAnnouncementDue = !stored.IsDamaged;
  if (_isAnnouncementDue)
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(AnnouncementKey(), std::to_string(EventId()));
  PersistState();
}

// Restores the stored fields. Returns false if some are missing. Also returns false if they belong to another
// event, unless its prize can still be claimed.
bool TournamentEventManager::RestoreState(const std::vector<int64_t>& stored) {
  const std::vector<int64_t*> fields = StoredFields();
  if (stored.size() <= fields.size()) return false;
  for (size_t i = 0; i < fields.size(); ++i) *fields[i] = stored[i + 1];
  return stored.front() == EventId() || IsWaitingForClaim();
}

// Reloads the player's state. If none is stored for this event, the current state doesn't change.
void TournamentEventManager::ReloadState() {
  const EventState stored = ReadEventState(_userKey, StoredFields().size() + 1);
  if (stored.BelongsTo(EventId())) RestoreState(stored.Numbers);
}

void TournamentEventManager::ClearState() {
  for (int64_t* field : StoredFields()) *field = 0;
}

void TournamentEventManager::PersistState() {
  std::vector<int64_t> numbers{EventId()};
  for (const int64_t* field : StoredFields()) numbers.push_back(*field);
  const std::string text = WriteEventState(_userKey, numbers);
  SimpleDbPropertyDao::Instance()->DeleteByKey(UnknownSinceKey());  // the state is known again
  LogManager::Debug(LogTags::Events, "{0} state is persist as {1} for key {2}.", _kind.Key, text, _userKey);
  UpdateMapIcons();
}

void TournamentEventManager::Reset() {
  LogManager::Debug(LogTags::Events, "{0} is reset.", _kind.Key);
  for (const std::string& key : {_userKey, AnnouncementKey(), UnknownSinceKey()})
    SimpleDbPropertyDao::Instance()->DeleteByKey(key);
  Claim().Clear();
}

// --- Switching accounts ---

void TournamentEventManager::ResetAfterLogout() {
  LogManager::Debug(LogTags::Events, "{0} existing event will be stored as temp.", _kind.Key);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(std::string(_kind.TempKey) + _userKey,
                                                            engine::WriteRecord(_event, eventFields));
}

// Restores the event from its stored copy. Deletes the copy even if the event can't be restored, because
// later attempts would fail, too.
void TournamentEventManager::RestoreKeptEvent(const Kind& kind) {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const std::string key = std::string(kind.TempKey) + UserKey(kind.Key);
  const auto text = properties.FindValueByKey(key);
  if (!text) return;
  LogManager::Debug(LogTags::Events, "{0} temp event will be stored into actual events table.", kind.Key);
  Transaction changes(*DatabaseManager::Instance());
  properties.DeleteByKey(key);
  try {
    EventDataHelper::Instance()->CreateEventEntity(engine::ParseRecord<EventEntity>(*text, eventFields));
  } catch (const std::exception& error) {
    LogManager::Warning(LogTags::Events, "{0} exception on restoring temp events. {1}", kind.Key,
                        error.what());
  }
  changes.Commit();  // fails if the disk is full; the copy then stays for the next attempt
  GeneralEventManager::Instance()->ProcessEligibleEvents(kind.EventType);
}

// --- The prize ---

std::function<void(ClaimResult)> TournamentEventManager::StartClaim(std::function<void(bool)> onClaimed) {
  // The disk may have been full when the player joined. If the older state were restored while the claim is
  // pending, the ended tournament would be deleted, and the prize with it.
  PersistState();
  return Claim().Start(EventId(), [type = _kind.EventType, id = EventId(), onClaimed](bool success) {
    onClaimed(success);
    auto* event = static_cast<TournamentEventManager*>(GeneralEventManager::Instance()->Find(type, id));
    if (success && event) event->UpdateStateAsClaimed();
  });
}

void TournamentEventManager::EndWithoutPrize() {
  Claim().MarkPaid(EventId());
  UpdateStateAsClaimed();
}

bool TournamentEventManager::IsUnknownToBackend() const {
  return SimpleDbPropertyDao::Instance()->KeyExists(UnknownSinceKey());
}

// Removes the tournament if it is over, the player is still waiting for a prize, and the server has sent no
// valid state for a day.
void TournamentEventManager::OnUnknownToBackend() {
  _hasFinalState = Duration() == 0;
  if (Duration() > 0 || !IsWaitingForClaim()) return;
  if (!StartOrCheckDayTimeout(UnknownSinceKey())) return;
  GeneralEventManager& events = *GeneralEventManager::Instance();
  events.ResetAndRemoveEvent(_kind.EventType, EventId());
  events.ProcessEligibleEvents(_kind.EventType);
  UpdateMapIcons();
}

void TournamentEventManager::OnRefusedByBackend() {
  if (Duration() == 0 && StartOrCheckDayTimeout(UnknownSinceKey())) OnUnknownToBackend();
}

// --- Dialogs that open by themselves ---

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
