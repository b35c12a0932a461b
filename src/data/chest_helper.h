// When chests open, and what is in them.
#pragma once

#include <optional>
#include <vector>

#include "data/reward.h"
#include "engine/per_run.h"

namespace wire {
struct ChestMetaData;
}

namespace game {

// The level chest opens every ten levels, the star chest with 20 stars, the team chest in its event.
class ChestHelper : public engine::RunService<ChestHelper> {
 public:
  // Stars that fill the star chest.
  static constexpr int StarChestCollectCount = 20;

  ChestHelper();

  // Stars of the last win that have not yet flown into the star chest on the map.
  int StarCollectCount = 0;
  bool StarChestAvailable() const;

  // The current level when the level chest was opened last, and the one from which it opens again.
  int GetCurrentTavoChestLevel();
  int GetNextTavoChestLevel();
  // Whether the level chest can be opened now.
  bool UserHasTavoChest();
  // The level chest was opened. The server hears of it.
  void UpdateLevelTavoChestId();
  // Whether the server knows of the last opening; and that it does, with its own word on it if it has one.
  bool IsTavoChestSynced() const;
  void SyncChestsFromBackend(const std::optional<wire::ChestMetaData>& chests);

  // Drawn anew at each call.
  Rewards GetTavoChestRewards() const;
  // Life stands for all lives that are missing.
  Rewards GetStarChestRewards() const;
  Rewards GetTeamChestRewards() const;

  // Forgets the level chest, when the account changes.
  void Reset();
};

}  // namespace game
