// The queue of analytics events. Nothing is sent as long as no analytics service is connected.
#pragma once

#include <optional>
#include <string>

#include "analytics/json_level_end_data.h"
#include "data/reward.h"

namespace game {

struct EventSender {
  // A level begins, entered in that way (LevelBuilder::LevelStartType).
  static void SendLevelStartEvent(int levelNo, const std::string& startType, const std::string& levelName) {}
  // A special item or booster of the player's own was used.
  static void SendBoosterUse(const std::string& name) {}
  // A level has ended, and its dialog was left.
  static void SendLevelEndEvent(const JsonLevelEndData& data) {}
  // Coins were spent on something, or would have been if there had been enough. `lifeRefillStatus` tells what
  // the player needed lives for (OutOfLivesDialog::RefillStatus).
  static void SendSpendingData(const std::string& type, int coinsBeforePurchase, int costInCoins,
                               bool success, const std::string& lifeRefillStatus = {}) {}
  // A chest was opened, with that in it; or a card of the daily bonus was taken.
  static void SendTavoChestEvent(const Rewards& rewards) {}
  static void SendStarChestEvent(const Rewards& rewards) {}
  static void SendDailyBonusEvent(InventoryItemType itemType, int amount) {}
  // Any other event: its name, a level, a number and up to three texts.
  static void SendEventThreaded(const std::string& name, std::optional<int> level = {},
                                std::optional<int> value = {}, const std::string& text1 = {},
                                const std::string& text2 = {}, const std::string& text3 = {}) {}
  // Sends what waits, and ends.
  static void Dispose() {}
};

}  // namespace game
