// What each event tells.
#include <string_view>

#include "analytics/event_sender.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/prelevel_dialog.h"
#include "shell/log_manager.h"

namespace game {
namespace {

std::string User() {
  const auto* user = UserIdHelper::Instance();
  return std::to_string(user ? user->UserId : 0);
}

// The level that the player has to win next.
int NextLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

// The level that is played, or is about to be.
int GetActiveLevelNo() {
  if (LevelBuilder::ActiveLevel()) return LevelBuilder::CurrentLevelNo;
  return *PrelevelDialog::ChosenLevel == -1 ? NextLevel() : *PrelevelDialog::ChosenLevel;
}

template <class Record>
void Queue(const std::string& name, std::optional<int> level, std::optional<int> value, Record data,
           const std::string& text2 = {}, const std::string& text3 = {}) {
  data.FillChampionsLeagueData();
  EventSender::AddToQueue(name, level, value, User(), text2, text3,
                          std::make_shared<const Record>(std::move(data)));
}

// The number that counts gifts of a kind, or none.
int* Count(JsonGifts& gifts, InventoryItemType type) {
  using enum InventoryItemType;
  switch (type) {
    case Coins:
      return &gifts.coin;
    case Hammer:
      return &gifts.hammer;
    case Anvil:
      return &gifts.anvil;
    case BoxingGlove:
      return &gifts.boxingglove;
    case Rocket:
      return &gifts.rocket;
    case Bomb:
      return &gifts.bomb;
    case DiscoBall:
      return &gifts.discoball;
    case Dice:
      return &gifts.dice;
    default:
      return nullptr;
  }
}

// Chests give these only by mistake.
bool IsNoGift(InventoryItemType type) {
  return type >= InventoryItemType::Stars && type <= InventoryItemType::PiggyBank;
}

}  // namespace

void EventSender::SendLevelStartEvent(int levelNo, const std::string& startType,
                                      const std::string& levelName) {
  AddToQueue("LevelStart", levelNo, NextLevel(), User(), startType, levelName, {});
}

void EventSender::SendBoosterUse(const std::string& name) {
  const Level* level = LevelBuilder::ActiveLevel();
  AddToQueue("BoosterUse", LevelBuilder::CurrentLevelNo, NextLevel(), User(), name,
             level ? level->Name : std::string(), {});
}

void EventSender::SendLevelEndEvent(const JsonLevelEndData& data) {
  AddToQueue("_custom", {}, {}, "level_end", {}, {}, std::make_shared<const JsonLevelEndData>(data));
}

void EventSender::SendSpendingData(const std::string& type, int coinsBeforePurchase, int costInCoins,
                                   bool success, const std::string& lifeRefillStatus) {
  JsonSpendData data;
  data.hc_before_spending = std::to_string(coinsBeforePurchase);
  data.max_level = std::to_string(NextLevel());
  data.if_life_refill = lifeRefillStatus;
  Queue(success ? "SpendingSuccess" : "SpendingFail", GetActiveLevelNo(), costInCoins, std::move(data), type);
}

void EventSender::SendTavoChestEvent(const Rewards& rewards) {
  JsonLevelChest data;
  for (const Reward& reward : rewards) {
    if (int* count = Count(data.gifts, reward.Type)) *count = reward.Amount;
    if (IsNoGift(reward.Type)) LogManager::Warning(LogTags::Events, "Error creating SendChest Event");
  }
  Queue("TavoChest", NextLevel(), {}, std::move(data));
}

void EventSender::SendStarChestEvent(const Rewards& rewards) {
  JsonLevelStarChest data;
  for (const Reward& reward : rewards) {
    if (int* count = Count(data.gifts, reward.Type)) *count = reward.Amount;
    if (reward.Type == InventoryItemType::Life) data.gifts.life_refill = 1;
  }
  Queue("StarChest", NextLevel(), {}, std::move(data));
}

void EventSender::SendDailyBonusEvent(InventoryItemType itemType, int amount) {
  JsonDailyBonus data;
  if (int* count = Count(data.gifts, itemType)) *count = amount;
  if (itemType == InventoryItemType::Life) data.gifts.life = amount;
  Queue("DailyBonusClaim", NextLevel(), {}, std::move(data), {}, std::string(Name(itemType)));
}

void EventSender::SendEventThreaded(const std::string& name, std::optional<int> level,
                                    std::optional<int> value, const std::string& text1,
                                    const std::string& text2, const std::string& text3) {
  AddToQueue(name, level, value, text1, text2, text3, {});
}

}  // namespace game
