// Brings the data of older versions of the game up to date.
#pragma once

#include "engine/per_run.h"

namespace game {

class VersionUpgrade : public engine::RunService<VersionUpgrade> {
 public:
  // Run at each start, as soon as the database is open.
  void CheckVersionUpgrade();

  // Whether this start found an older version. (A newer one counts, too, but nothing is done to its data.)
  bool IsUpgraded = false;
  // Whether it found none at all; the map clears it.
  bool IsNewInstall = false;

 private:
  void ProcessVersionChange(int oldVersion, int newVersion);
  void MigrateLives();
  void MigrateOldUsers();
};

}  // namespace game
