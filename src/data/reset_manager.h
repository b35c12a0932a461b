// Deletes a player's data from this device.
#pragma once

#include <cstdint>

#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

class ResetManager : public engine::RunService<ResetManager> {
 public:
  // Called when the player leaves this account. Saves the inbox, in case they return to the account, then
  // calls Reset. Throws without deleting anything if the inbox can't be saved.
  void ResetAll();
  // Deletes the data of the account. Keeps settings and permanent flags.
  void Reset();
  // Called when the server has deleted the player. Deletes the player's data, including settings and logs.
  // Keeps guest accounts (see UserIdHelper) and the ids of delivered purchases. The caller has to refill the
  // lives and restart the game.
  void WipeAll();

  // Raised with the id of the account whose data is being deleted, so that other parts of the game delete
  // their data about it, too.
  engine::Signal<int64_t> AccountDataDeleted;
  // Raised after a full wipe.
  engine::Signal<> Wiped;

 private:
  void TruncateTables();
};

}  // namespace game
