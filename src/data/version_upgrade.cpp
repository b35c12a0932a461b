#include "data/version_upgrade.h"

#include <algorithm>
#include <string>

#include "data/database_manager.h"
#include "data/event_dao.h"
#include "data/fast_properties_helper.h"
#include "data/inventory_helper.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/once_data_helper.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "engine/format.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

int ReadNumber(StoredKey key) { return NumberOrZero(SimpleDbPropertyDao::Instance()->FindValueByKey(key)); }

}  // namespace

// Stores the new version number in the same transaction as the migrated data, so a failed upgrade is retried
// at the next start.
void VersionUpgrade::CheckVersionUpgrade() {
  const int newVersion = *engine::ToNumber<int>(Constants::ClientVersion);
  const int oldVersion = ReadNumber(KeyVersion);
  IsNewInstall = oldVersion == 0;
  IsUpgraded = !IsNewInstall && oldVersion != newVersion;
  // If an older version has synchronised since the last run of this version, the record of confirmed balances
  // is out of date. Delete it, so that changes that the older version has already sent aren't counted twice.
  if (FastPropertiesHelper::Instance()->HasOlderVersionSynced())
    SimpleDbPropertyDao::Instance()->DeleteByKey(KeyConfirmedBalances);
  if (oldVersion == newVersion) return;

  Transaction changes(*DatabaseManager::Instance());
  ProcessVersionChange(oldVersion, newVersion);
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyVersion,
                                                            std::string(Constants::ClientVersion));
  changes.Commit();
}

void VersionUpgrade::ProcessVersionChange(int oldVersion, int newVersion) {
  LogManager::Debug(LogTags::VersionUpgrade, "OLD:{0} NEW:{1}", oldVersion, newVersion);
  const auto passes = [=](int version) { return oldVersion <= version && newVersion > version; };
  EventDAO().DeleteIneligibles();  // this version may support them
  if (passes(1431)) MigrateLives();
  if (passes(1640)) MigrateOldUsers();
  if (passes(2594)) DatabaseManager::Instance()->ExecuteUpdate("drop table if exists TempInventory");
  if (passes(2800)) InventoryHelper::Instance()->RemovePiggyBankCoins();
  InventoryHelper::Instance()->MigrateUnknownBalances();
  if (oldVersion < newVersion)
    for (StoredKey retired : RetiredAbKeys) SimpleDbPropertyDao::Instance()->DeleteByKey(retired);
}

// Migrates the number of lives, which older versions stored under a separate key.
void VersionUpgrade::MigrateLives() {
  if (!SimpleDbPropertyDao::Instance()->KeyExists(KeyNumberOfLifes)) return;
  const int lives = ReadNumber(KeyNumberOfLifes);
  LifeStatusHelper& status = *LifeStatusHelper::Instance();
  const int addedLives = std::min(lives, status.MaximumLifes());
  for (int i = 0; i < addedLives; ++i) status.IncreaseLife(true);
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyNumberOfLifes);
  LogManager::Debug(LogTags::VersionUpgrade, "Lives Migrated > Lives Count{0}", lives);
}

// Makes the flags of the star chest's tutorials permanent. Older versions deleted them whenever the account
// changed.
void VersionUpgrade::MigrateOldUsers() {
  OnceDataHelper& once = *OnceDataHelper::Instance();
  for (StoredKey key : {KeyTutorialStarChestStart, KeyTutorialStarChestOpen}) {
    LogManager::Debug(LogTags::MapTutorial, "Migrating old user data, Key {0} is:{1}", key,
                      once.FindValue(key));
    if (once.IsCompleted(key)) once.PermanentCompleteKey(key);
    once.Remove(key);  // deletes only the old flag
  }
}

}  // namespace game
