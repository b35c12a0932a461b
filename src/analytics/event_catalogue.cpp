// What each event tells.
#include <string_view>

#include "analytics/event_sender.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/out_of_lives_dialog.h"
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

// Chests give some kinds only by mistake.
void Fill(JsonGifts& gifts, const Rewards& rewards) {
  for (const Reward& reward : rewards) {
    if (int* count = Count(gifts, reward.Type)) *count = reward.Amount;
    if (reward.Type >= InventoryItemType::Stars && reward.Type <= InventoryItemType::PiggyBank)
      LogManager::Warning(LogTags::Events, "Error creating SendChest Event");
  }
}

JsonLevelStarChest WithPrizes(const Rewards& prizes) {
  JsonLevelStarChest data;
  for (const Reward& prize : prizes) {
    if (int* count = Count(data.gifts, prize.Type)) *count = prize.Amount;
    if (prize.Type == InventoryItemType::Life) data.gifts.life_refill = 1;
  }
  return data;
}

// The part of a store's error that names its code: from "Code" to the last "UserInfo" of the line.
std::string ErrorCode(std::string_view error) {
  for (size_t begin = error.find("Code"); begin != error.npos; begin = error.find("Code", begin + 1)) {
    const std::string_view line = error.substr(begin, error.find('\n', begin) - begin);
    const size_t end = line.rfind("UserInfo");
    if (end != line.npos) return std::string(line.substr(0, end + std::string_view("UserInfo").size()));
  }
  return {};
}

std::string IdText(std::optional<int64_t> id) { return id ? std::to_string(*id) : std::string(); }

// A record that its caller has filled.
template <class Record>
std::shared_ptr<const Record> Copy(const Record& data) {
  return std::make_shared<const Record>(data);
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
  AddToQueue("_custom", {}, {}, "level_end", {}, {}, Copy(data));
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
  Fill(data.gifts, rewards);
  Queue("TavoChest", NextLevel(), {}, std::move(data));
}

void EventSender::SendStarChestEvent(const Rewards& rewards) {
  Queue("StarChest", NextLevel(), {}, WithPrizes(rewards));
}

void EventSender::SendDailyBonusEvent(InventoryItemType itemType, int amount) {
  JsonDailyBonus data;
  if (int* count = Count(data.gifts, itemType)) *count = amount;
  if (itemType == InventoryItemType::Life) data.gifts.life = amount;
  Queue("DailyBonusClaim", NextLevel(), {}, std::move(data), {}, std::string(Name(itemType)));
}

void EventSender::SendPurchaseAnalyticsData(const Purchase& purchase) {
  JsonPurchaseData data;
  data.product_id = purchase.Product.Identifier;
  data.error_code = ErrorCode(purchase.Error);
  data.hc_before_purchase = std::to_string(purchase.CoinsBefore);
  data.trigger_reason = purchase.TriggerReason;
  data.max_level = std::to_string(NextLevel());
  data.if_life_refill = *OutOfLivesDialog::RefillStatus;
  data.transaction_id = purchase.TransactionId;
  data.orderId = purchase.OrderId;
  Queue(purchase.Success ? "PurchaseSuccess" : "PurchaseFail", GetActiveLevelNo(), purchase.CoinsBefore,
        std::move(data), purchase.Product.Price, purchase.Product.Currency);
}

void EventSender::SendBuyCoinsDialogOpenEvent(int hcBeforePurchase, const std::string& triggerReason) {
  JsonBuyCoinsData data;
  data.if_life_refill = *OutOfLivesDialog::RefillStatus;
  Queue("BuyCoinsPopupOpened", GetActiveLevelNo(), hcBeforePurchase, std::move(data), {}, triggerReason);
}

void EventSender::SendFacebookConnectEvent(int maxLevelBefore, const std::string& userIdBefore,
                                           const std::string& referrer) {
  JsonFacebookConnectData data;
  data.max_level_after = NextLevel();
  data.connect_from = referrer;
  Queue("FacebookConnect", NextLevel(), maxLevelBefore, std::move(data), UserIdHelper::Instance()->FacebookId,
        userIdBefore);
}

void EventSender::SendFacebookDisconnectEvent(int maxLevelBefore, const std::string& logoutFbId,
                                              const std::string& userIdBefore) {
  JsonFacebookDisconnectData data;
  data.max_level_after = NextLevel();
  Queue("FacebookDisconnect", NextLevel(), maxLevelBefore, std::move(data), logoutFbId, userIdBefore);
}

void EventSender::SendChangeNameEvent(const std::string& oldName, const std::string& newName) {
  JsonChangeName data;
  data.old_name = oldName;
  data.new_name = newName;
  Queue("ChangeName", NextLevel(), {}, std::move(data));
}

void EventSender::SendNickEvent(const std::string& nickName, int createType) {
  LogManager::Debug(LogTags::LumoAnalytics, "Event Triggered Nickname >UserId:{0} Nick:{1} CreateType:{2}",
                    User(), nickName, createType);
  JsonSocialNickname data;
  data.inventory.HC = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins);
  Queue("Nickname", NextLevel(), createType, std::move(data), {}, nickName);
}

void EventSender::SendCLRewardClaimEvent(const Rewards& prizes) {
  Queue("CLRewardClaim", NextLevel(), {}, WithPrizes(prizes));
}

void EventSender::SendStClaimEvent(int64_t eventId, int rank, const Rewards& prizes) {
  Queue("STClaim", NextLevel(), rank, WithPrizes(prizes), UserIdHelper::Instance()->NickName(),
        IdText(eventId));
}

void EventSender::SendTtClaimEvent(int64_t eventId, int rank, const JsonTeamTournament& prizes) {
  AddToQueue("TTClaim", NextLevel(), rank, User(), IdText(UserIdHelper::Instance()->TeamId()),
             IdText(eventId), Copy(prizes));
}

void EventSender::SendTeamChestEvent(int64_t teamId, int64_t eventId, int progress, int target,
                                     const std::optional<Rewards>& rewards) {
  JsonTeamChest data;
  data.star_count_goal = target;
  data.star_count_collected = progress;
  if (rewards) Fill(data.gifts, *rewards);
  Queue("TeamChest", NextLevel(), rewards.has_value(), std::move(data), IdText(teamId), IdText(eventId));
}

void EventSender::SendJoinRequestResponseEvent(bool accept, std::optional<int64_t> teamId,
                                               std::optional<int64_t> teamLeaderId) {
  AddToQueue("ClosedTeamRespond", NextLevel(), accept, User(), IdText(teamId), IdText(teamLeaderId), {});
}

void EventSender::SendSuggestedTeamFullEvent(int64_t teamId, int timePassed) {
  AddToQueue("SuggestedTeamFull", NextLevel(), timePassed, User(), IdText(teamId), {}, {});
}

void EventSender::SendEventThreaded(const std::string& name, std::optional<int> level,
                                    std::optional<int> value, const std::string& text1,
                                    const std::string& text2, const std::string& text3) {
  AddToQueue(name, level, value, text1, text2, text3, {});
}

}  // namespace game
