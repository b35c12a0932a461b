// Forgetting a player.
#pragma once

#include <cstdint>

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

class ResetManager : public engine::RunService<ResetManager> {
 public:
  // Another account takes the place of this one: keeps the inbox for the player's return, then resets.
  void ResetAll();
  // Forgets what belongs to the account. Settings and permanent flags stay.
  void Reset();
  // The server ordered all progress to be forgotten: forgets everything, settings and log included, but for
  // the accounts that wait. The caller then refills the lives and starts the game anew.
  void WipeAll();

  // The data of this account was reset; what other parts of the game keep of it has to go, too.
  engine::Signal<int64_t> AccountReset;
  // Everything was forgotten.
  engine::Signal<> Wiped;

 private:
  void TruncateTables();
};

}  // namespace game
