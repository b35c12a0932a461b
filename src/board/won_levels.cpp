// After a win, stores the result, fills the star chest and updates the ranking.
#include "board/level_outcome.h"
#include "data/chest_helper.h"
#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/players_leaderboard_dao.h"

namespace game {
namespace {

// Stores the result of a level when it is won for the first time. Later wins don't change the result.
const LevelListener resultListener{LevelStep::StoreResult, [](const LevelOutcome& outcome) {
                                     if (!outcome.IsLeague() && outcome.HighestLevel < outcome.LevelNo)
                                       LevelHelper::Instance()->SaveOrUpdateLevel(
                                           outcome.LevelNo, outcome.Score, outcome.Stars);
                                   }};

// Adds new stars to the star chest, unless the chest is full. In the league, all stars are new; otherwise,
// only those beyond the level's previous result.
void FillStarChest(const LevelOutcome& outcome) {
  ChestHelper& chests = *ChestHelper::Instance();
  InventoryHelper& inventory = *InventoryHelper::Instance();
  const int stars = outcome.IsLeague() ? outcome.Stars : outcome.Stars - outcome.OldStars;
  if (stars <= 0 || !chests.StarChestAvailable() ||
      inventory.GetItemAmount(InventoryItemType::Stars) >= ChestHelper::StarChestCollectCount)
    return;
  inventory.AddItemAmount(InventoryItemType::Stars, stars, false);
  DatabaseManager::Instance()->AfterCommit([stars] { ChestHelper::Instance()->StarCollectCount = stars; });
}
const LevelListener starChestListener{LevelStep::FillStarChest, FillStarChest};

const LevelListener rankingListener{LevelStep::UpdateRanking, [](const LevelOutcome&) {
                                      PlayersLeaderboardDAO::Instance()->UpdateCurrentUser();
                                    }};

}  // namespace
}  // namespace game
