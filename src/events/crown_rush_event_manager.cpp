#include "events/crown_rush_event_manager.h"

#include <algorithm>

#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/preferences.h"
#include "events/event_state.h"
#include "events/general_event_manager.h"
#include "levels/item_types.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const RegisterEventManager<CrownRushEventManager> registered{GeneralEventManager::CROWN_RUSH, KeyCrownRush};

template <void (CrownRushEventManager::*Step)()>
void NotifyManager(const LevelOutcome&) {
  if (CrownRushEventManager* event = GeneralEventManager::CrownRush()) (event->*Step)();
}
const LevelListener startListener{LevelStep::TakeCrowns, NotifyManager<&CrownRushEventManager::LevelStarted>};
const LevelListener winListener{LevelStep::AddCrown, NotifyManager<&CrownRushEventManager::LevelWin>};
const LevelListener lossListener{LevelStep::LoseCrowns, NotifyManager<&CrownRushEventManager::LevelLost>};
const LevelListener crashListener{LevelStep::RestoreCrowns,
                                  [](const LevelOutcome&) { CrownRushEventManager::RestoreCrownStage(); }};

// Adds the pieces that the crowns have earned to a level.
void AddSpecialItems(const Level&, LevelBuilder::SelectedItems& items) {
  const CrownRushEventManager* event = GeneralEventManager::CrownRush();
  if (!event || event->CrownStage() <= 0) return;
  LogManager::Debug(LogTags::LevelBuilder, "CrownRush Stage:{0} ", event->CrownStage());
  const std::vector<ItemType> pieces = event->SpecialItems();
  items.Free.insert(items.Free.end(), pieces.begin(), pieces.end());
}
const auto subscription = LevelBuilder::SpecialItemsRequested.Subscribe(AddSpecialItems);

constexpr std::string_view popupCountKey = "CrownRush";  // key of a preference

// Counts how often the crown rush dialog has opened by itself after a win on this device. Returns false once
// the limit is reached.
bool TryCountInfoPopup() {
  engine::Preferences& preferences = engine::Preferences::Current();
  const int count = preferences.GetInt(popupCountKey);
  if (count >= CrownRushEventManager::MaxRushLevelInfoPopup) return false;
  preferences.SetInt(popupCountKey, count + 1);
  return true;
}

}  // namespace

CrownRushEventManager* GeneralEventManager::CrownRush() { return Running<CrownRushEventManager>(CROWN_RUSH); }

// Starts a new crown rush, or resumes the stored one. If it is already active, the crowns stay as they are.
void CrownRushEventManager::ProcessData(const EventEntity& event) {
  const bool isCurrent = EventId() != 0 && EventId() == event.Id;
  _event = event;
  if (isCurrent) return;  // during a level, the stored number of crowns is 0, so don't read it
  LogManager::Debug(LogTags::Events, "CrownRushEventManager processed event for id={0}", EventId());
  _userKeyCrownRush = UserKey(KeyCrownRush);
  const EventState stored = ReadEventState(_userKeyCrownRush, 2);
  const bool isNew = !stored.BelongsTo(EventId());
  ShouldShowInfoPopupAutomatically = isNew && !stored.IsDamaged;
  _crownStage = _crownsAtStake = isNew ? 0 : int(stored.Numbers.back());
  if (isNew) PersistCrownStage(0, 0);
}

// Deletes only the backup of the crowns at stake. The player's number of crowns stays stored, because the
// same event may become active again. A new crown rush ignores that number.
void CrownRushEventManager::Reset() {
  LogManager::Debug(LogTags::Events, "CrownRushEventManager is reset.");
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyCrownRushBackup);
}

std::vector<ItemType> CrownRushEventManager::SpecialItems() const {
  std::vector<ItemType> items;
  for (int i = 0; i < _crownStage && _crownStage <= MaxRushLevel; ++i)
    items.insert(items.end(), {ItemType::Rocket, ItemType::Bomb});
  return items;
}

// --- Levels ---

// Stores 0 crowns while a level is being played, so that players lose their crowns by closing the game. After
// a crash, RestoreCrownStage returns the crowns from the backup.
void CrownRushEventManager::LevelStarted() {
  _crownsAtStake = _crownStage;
  SaveCrownStage(0, _userKeyCrownRush);
  if (_crownStage > 0)
    SaveCrownStage(_crownStage, std::string(KeyCrownRushBackup));
  else
    SimpleDbPropertyDao::Instance()->DeleteByKey(KeyCrownRushBackup);
}

void CrownRushEventManager::LevelWin() {
  if (_crownsAtStake < MaxRushLevel && TryCountInfoPopup()) ShouldShowInfoPopupAutomatically = true;
  PersistCrownStage(_crownsAtStake, std::min(_crownsAtStake + 1, MaxRushLevel));
}

void CrownRushEventManager::LevelLost() { PersistCrownStage(_crownStage, 0); }

void CrownRushEventManager::RestoreCrownStage() {
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const auto backup = properties.FindValueByKey(KeyCrownRushBackup);
  if (!backup) return;
  properties.UpdateOrCreateValueByKey(UserKey(KeyCrownRush), *backup);
  properties.DeleteByKey(KeyCrownRushBackup);
}

void CrownRushEventManager::PersistCrownStage(int previous, int current) {
  _previousCrownStage = previous;
  _crownStage = current;
  SaveCrownStage(current, _userKeyCrownRush);
}

void CrownRushEventManager::SaveCrownStage(int stage, const std::string& key) const {
  const std::string text = WriteEventState(key, {EventId(), stage});
  LogManager::Debug(LogTags::Events, "CrownRushEvent level is persist as {0} for key {1}.", text, key);
}

}  // namespace game
