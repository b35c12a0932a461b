// Decides when chests open and what they contain.
#pragma once

#include <optional>
#include <vector>

#include "data/reward.h"
#include "engine/per_run.h"

namespace wire {
struct ChestMetaData;
}

namespace game {

// The game's chests: the level chest opens every ten levels, the star chest when it contains 20 stars. For
// the team chest, which belongs to an event, this class only chooses the rewards.
class ChestHelper : public engine::RunService<ChestHelper> {
 public:
  // Number of stars that fill the star chest.
  static constexpr int StarChestCollectCount = 20;

  ChestHelper();

  // Stars of the last win that haven't flown into the star chest on the map yet.
  int StarCollectCount = 0;
  bool StarChestAvailable() const;

  // Return the player's level when the level chest was last opened, and the level at which it can be opened
  // again.
  int GetCurrentTavoChestLevel();
  int GetNextTavoChestLevel();
  // Whether the level chest can be opened now.
  bool UserHasTavoChest();
  // Records that the level chest has been opened, and reports it to the server.
  void UpdateLevelTavoChestId();
  // Whether the server has confirmed the last opening of the level chest.
  bool IsTavoChestSynced() const;
  // Stores the server's record of the last opened level chest. If this device has a newer record that the
  // server hasn't confirmed yet, keeps that one. `chests`: empty if the response contains no record. The
  // device's own record, which was sent with the request, then counts as confirmed.
  void SyncChestsFromBackend(const std::optional<wire::ChestMetaData>& chests);

  // Returns new random rewards for the level chest on each call.
  Rewards GetTavoChestRewards() const;
  // Returns new random rewards for the star chest on each call. Players who are missing more than one life
  // get a refill instead of one of the boosters, except in cash mode.
  Rewards GetStarChestRewards() const;
  Rewards GetTeamChestRewards() const;

  // Called when the account changes. Deletes the state of the chests.
  void Reset();
};

}  // namespace game
