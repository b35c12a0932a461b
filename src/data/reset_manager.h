// Deletes a player's data from this device.
#pragma once

#include <cstdint>

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

class ResetManager : public engine::RunService<ResetManager> {
 public:
  // Called when another account replaces this one. Saves the inbox, in case the player returns to this
  // account, then calls Reset.
  void ResetAll();
  // Deletes the data of the account. Keeps settings and permanent flags.
  void Reset();
  // Called when the server has deleted the player. Deletes everything, including settings and logs, except
  // guest accounts (see UserIdHelper). The caller has to refill the lives and restart the game.
  void WipeAll();

  // Raised with the id of an account whose data was deleted, so that other parts of the game delete their
  // data about it, too.
  engine::Signal<int64_t> AccountReset;
  // Raised after a full wipe.
  engine::Signal<> Wiped;

 private:
  void TruncateTables();
};

}  // namespace game
