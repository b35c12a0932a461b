// Updates data stored by older versions of the game.
#pragma once

#include "engine/per_run.h"

namespace game {

class VersionUpgrade : public engine::RunService<VersionUpgrade> {
 public:
  // Migrates data that an older version has stored. Called at each start.
  void CheckVersionUpgrade();

  // Whether the previous run used another version of the game, older or newer.
  bool IsUpgraded = false;
  // Whether this is the first start. The map resets this flag.
  bool IsNewInstall = false;

 private:
  void ProcessVersionChange(int oldVersion, int newVersion);
  void MigrateLives();
  void MigrateOldUsers();
};

}  // namespace game
