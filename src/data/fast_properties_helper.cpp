#include "data/fast_properties_helper.h"

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"

namespace game {
namespace {

template <class T = int>
T ReadNumber(StoredKey key, std::optional<std::string> defaultValue) {
  return StoredNumber<T>(SimpleDbPropertyDao::Instance()->FindValueByKey(key, std::move(defaultValue)));
}

}  // namespace

FastPropertiesHelper::FastPropertiesHelper() {
  DatabaseManager::Instance()->ReadAgain.Subscribe(*this, [this] { ForgetCached(); });
}

int FastPropertiesHelper::SyncId() const {
  if (!_syncId) _syncId = ReadNumber(KeySyncId, std::nullopt);
  return *_syncId;
}

void FastPropertiesHelper::SetSyncId(int syncId) {
  if (SyncId() == syncId) return;
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  Transaction changes(*DatabaseManager::Instance());
  properties.UpdateOrCreateValueByKey(KeySyncId, std::to_string(syncId));
  properties.UpdateOrCreateValueByKey(KeyAnsweredSyncId, std::to_string(syncId));
  changes.Commit();
  _syncId = syncId;
}

// If there is no record, a response counts as missing, unless this device has never sent anything.
bool FastPropertiesHelper::IsAnswerOpen() const {
  const SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const auto answered = properties.FindValueByKey(KeyAnsweredSyncId);
  return answered ? answered != std::to_string(SyncId()) : properties.FindValueByKey(KeySyncId).has_value();
}

void FastPropertiesHelper::SetAnswerOpen(bool isOpen) {
  if (isOpen != IsAnswerOpen())
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAnsweredSyncId,
                                                              std::to_string(SyncId()) + (isOpen ? "?" : ""));
}

bool FastPropertiesHelper::HasOlderGameGoneOn() const {
  const auto noted = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyAnsweredSyncId);
  const std::string now = std::to_string(SyncId());
  return noted && noted != now && noted != now + "?";
}

bool FastPropertiesHelper::IsInSocialTeam() const {
  if (!_isInSocialTeam) _isInSocialTeam = ReadNumber(KeyIsInSocialTeam, "0") > 0;
  return *_isInSocialTeam;
}

void FastPropertiesHelper::SetIsInSocialTeam(bool isInTeam) {
  if (_isInSocialTeam == isInTeam) return;
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyIsInSocialTeam, isInTeam ? "1" : "0");
  _isInSocialTeam = isInTeam;
}

int64_t FastPropertiesHelper::GetAskLifeAvailableTime() const {
  return ReadNumber<int64_t>(KeyAskLifeAvailableTime, std::nullopt);
}

void FastPropertiesHelper::UpdateAskLifeAvailableTime(int64_t timestamp) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAskLifeAvailableTime,
                                                            std::to_string(timestamp));
}

void FastPropertiesHelper::Reset() {
  ForgetCached();
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeySyncId);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyAnsweredSyncId);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyIsInSocialTeam);
}

void FastPropertiesHelper::ForgetCached() {
  _syncId.reset();
  _isInSocialTeam.reset();
}

}  // namespace game
