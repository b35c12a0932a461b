#include "data/fast_properties_helper.h"

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"

namespace game {
namespace {

template <class T = int>
T ReadNumber(StoredKey key, std::optional<std::string> defaultValue) {
  return NumberOrZero<T>(SimpleDbPropertyDao::Instance()->FindValueByKey(key, std::move(defaultValue)));
}

}  // namespace

FastPropertiesHelper::FastPropertiesHelper() {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { ClearCache(); });
}

int FastPropertiesHelper::SyncId() const {
  if (!_syncId) _syncId = ReadNumber(KeySyncId, std::nullopt);
  return *_syncId;
}

// Stores the number under both keys, which means that no response is pending (see IsResponsePending).
void FastPropertiesHelper::SetSyncId(int syncId) {
  if (SyncId() == syncId) return;
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  Transaction changes(*DatabaseManager::Instance());
  properties.UpdateOrCreateValueByKey(KeySyncId, std::to_string(syncId));
  properties.UpdateOrCreateValueByKey(KeyConfirmedSyncId, std::to_string(syncId));
  changes.Commit();
  _syncId = syncId;
}

// Older versions of the game store KeySyncId without KeyConfirmedSyncId. A response may then be pending, so
// the function returns true.
bool FastPropertiesHelper::IsResponsePending() const {
  const SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  const auto confirmed = properties.FindValueByKey(KeyConfirmedSyncId);
  return confirmed ? confirmed != std::to_string(SyncId()) : properties.FindValueByKey(KeySyncId).has_value();
}

void FastPropertiesHelper::SetResponsePending(bool isPending) {
  if (isPending != IsResponsePending())
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(
        KeyConfirmedSyncId, std::to_string(SyncId()) + (isPending ? "?" : ""));
}

bool FastPropertiesHelper::HasOlderVersionSynced() const {
  const auto recorded = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyConfirmedSyncId);
  const std::string now = std::to_string(SyncId());
  return recorded && recorded != now && recorded != now + "?";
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
  ClearCache();
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeySyncId);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyConfirmedSyncId);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyIsInSocialTeam);
}

void FastPropertiesHelper::ClearCache() {
  _syncId.reset();
  _isInSocialTeam.reset();
}

}  // namespace game
