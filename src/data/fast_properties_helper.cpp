#include "data/fast_properties_helper.h"

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"

namespace game {
namespace {

int ReadNumber(StoredKey key, std::optional<std::string> defaultValue) {
  return StoredNumber(SimpleDbPropertyDao::Instance()->FindValueByKey(key, std::move(defaultValue)));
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
  if (_syncId == syncId) return;
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeySyncId, std::to_string(syncId));
  _syncId = syncId;
}

bool FastPropertiesHelper::IsAnswerOpen() const {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyOpenAnswer) == std::to_string(SyncId());
}

void FastPropertiesHelper::SetAnswerOpen(bool isOpen) {
  if (isOpen == IsAnswerOpen()) return;
  SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  isOpen ? properties.UpdateOrCreateValueByKey(KeyOpenAnswer, std::to_string(SyncId()))
         : properties.DeleteByKey(KeyOpenAnswer);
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

int FastPropertiesHelper::GetAskLifeAvailableTime() const {
  return ReadNumber(KeyAskLifeAvailableTime, std::nullopt);
}

void FastPropertiesHelper::UpdateAskLifeAvailableTime(int64_t timestamp) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAskLifeAvailableTime,
                                                            std::to_string(timestamp));
}

void FastPropertiesHelper::Reset() {
  ForgetCached();
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeySyncId);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyOpenAnswer);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyIsInSocialTeam);
}

void FastPropertiesHelper::ForgetCached() {
  _syncId.reset();
  _isInSocialTeam.reset();
}

}  // namespace game
