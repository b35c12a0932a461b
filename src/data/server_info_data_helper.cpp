#include "data/server_info_data_helper.h"

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "engine/guard.h"
#include "wire/session_messages.h"

namespace game {

ServerInfoDataHelper::ServerInfoDataHelper() {
  const SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
  MaxLevel = NumberOrZero(properties.FindValueByKey(KeyServerMaxLevel));
  ServerVersion = properties.FindValueByKey(KeyServerVersion).value_or("");
  ClientMinVersion = properties.FindValueByKey(KeyClientMinVersion).value_or("");
}

void ServerInfoDataHelper::UpdateServerInfo(const wire::GetInfoResponseMessage& reply) {
  const wire::ClientInfo client = reply.clientInfo.value_or(wire::ClientInfo());
  MaxLevel = client.maxLevel;
  ServerVersion = reply.serverVersion.value_or("");
  ClientMinVersion = std::to_string(client.forceMinAndroidVersion);

  engine::RunGuarded("ServerInfoDataHelper",
                     [this] {  // if the disk is full, this run still knows the values
                       SimpleDbPropertyDao& properties = *SimpleDbPropertyDao::Instance();
                       Transaction changes(*DatabaseManager::Instance());
                       properties.UpdateOrCreateValueByKey(KeyServerMaxLevel, std::to_string(MaxLevel));
                       properties.UpdateOrCreateValueByKey(KeyServerVersion, ServerVersion);
                       properties.UpdateOrCreateValueByKey(KeyClientMinVersion, ClientMinVersion);
                       changes.Commit();
                     });
}

}  // namespace game
