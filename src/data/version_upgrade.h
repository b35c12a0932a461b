// Updates data stored by older versions of the game.
#pragma once

#include "engine/per_run.h"

namespace game {

class VersionUpgrade : public engine::RunService<VersionUpgrade> {
 public:
  // Migrates data that an older version has stored. Called at each start, as soon as the database is open.
  void CheckVersionUpgrade();

  // Whether the data was stored by another version. (Also true for a newer one, whose data needs no
  // migration.)
  bool IsUpgraded = false;
  // Whether this is the first start. The map resets this flag.
  bool IsNewInstall = false;

 private:
  void ProcessVersionChange(int oldVersion, int newVersion);
  void MigrateLives();
  void MigrateOldUsers();
};

}  // namespace game
