// Winning a level gives the player the boosters that the next level unlocks.
#include "board/level_outcome.h"
#include "data/booster_catalogue.h"
#include "data/inventory_helper.h"

namespace game {
namespace {

const LevelListener boosterListener{LevelStep::GrantBoosters, [](const LevelOutcome& outcome) {
                                      if (outcome.IsLeague()) return;
                                      for (const BoosterKind& booster : BoosterKinds())
                                        if (booster.UnlockLevel == outcome.LevelNo + 1)
                                          InventoryHelper::Instance()->AddItemAmount(
                                              booster.Type, booster.GiftCount, false);
                                    }};

}  // namespace
}  // namespace game
