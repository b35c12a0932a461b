#include "data/simple_sync_properties_dao.h"

#include "data/database_manager.h"
#include "engine/guard.h"

namespace game {

SimpleSyncPropertiesDAO::SimpleSyncPropertiesDAO()
    : KeyValueTable("simple_sync_properties", "pvalue TEXT, synced INTEGER NOT NULL DEFAULT 0") {}

bool SimpleSyncPropertiesDAO::IsKeySynced(std::string_view key) const {
  return Find(key, "synced").value_or(1).AsInt() != 0;
}

std::optional<std::string> SimpleSyncPropertiesDAO::FindValueByKey(std::string_view key) const {
  return Find(key).value_or(DbValue()).AsText();
}

std::optional<std::string> SimpleSyncPropertiesDAO::FindValueByKey(std::string_view key,
                                                                   std::optional<std::string> defaultValue,
                                                                   bool synced) {
  if (const auto found = Find(key)) return found->AsText();
  engine::RunGuarded("SimpleSyncPropertiesDAO", [&] { UpdateOrCreateValueByKey(key, defaultValue, synced); });
  return defaultValue;
}

void SimpleSyncPropertiesDAO::UpdateOrCreateValueByKey(std::string_view key,
                                                       const std::optional<std::string>& value, bool synced) {
  Database().ExecuteUpdate(
      "insert into simple_sync_properties (pkey, pvalue, synced) values (?, ?, ?) "
      "on conflict (pkey) do update set pvalue = excluded.pvalue, synced = excluded.synced",
      {key, value, synced});
}

void SimpleSyncPropertiesDAO::StoreAndSend(std::string_view key, const std::string& value) {
  UpdateOrCreateValueByKey(key, value, false);
  SendRequested(key);
}

SimpleSyncPropertiesDAO::UnsyncedValue SimpleSyncPropertiesDAO::GetUnsyncedValue(std::string_view key) const {
  return {std::string(key), IsKeySynced(key) ? std::nullopt : FindValueByKey(key)};
}

void SimpleSyncPropertiesDAO::MarkSynced(const UnsyncedValue& sent) {
  if (sent.Value)
    Database().ExecuteUpdate("update simple_sync_properties set synced = 1 where pkey = ? and pvalue = ?",
                             {sent.Key, sent.Value});
}

void SimpleSyncPropertiesDAO::MarkUnsynced(std::string_view key) {
  Database().ExecuteUpdate("update simple_sync_properties set synced = 0 where pkey = ?", {key});
}

}  // namespace game
