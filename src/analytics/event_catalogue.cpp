// Creates analytics events and fills in their data.
#include <string_view>

#include "analytics/attribution_event_helper.h"
#include "analytics/event_sender.h"
#include "analytics/facebook_events.h"
#include "analytics/lumo_analytics.h"
#include "backend/network_helper.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/facebook_leaderboard_dao.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "dialogs/out_of_lives_dialog.h"
#include "dialogs/prelevel_dialog.h"
#include "engine/utf8.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "social/team.h"
#include "store/sales_data.h"

namespace game {
namespace {
using engine::Value;

std::string User() { return std::to_string(UserIdHelper::Instance()->UserId); }

// The level that the player has to win next.
int NextLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

// The level that is being played or is about to start.
int GetActiveLevelNo() {
  if (const Level* level = LevelBuilder::ActiveLevel()) return level->Attempt.LevelNo;
  return *PrelevelDialog::ChosenLevel == -1 ? NextLevel() : *PrelevelDialog::ChosenLevel;
}

// Queues an event. What `value`, `text2` and `text3` mean is agreed with the analytics service for each
// event.
template <class Record>
void Queue(const std::string& name, std::optional<int> level, std::optional<int> value, Record data,
           const std::string& text2 = {}, const std::string& text3 = {}, const std::string& userId = User()) {
  EventSender::AddToQueue(name, level, value, userId, text2, text3,
                          std::make_shared<const Record>(std::move(data)));
}

// Stores rewards as the contents of a chest. Logs a warning for types of items that a chest shouldn't
// contain.
void Fill(JsonGifts& gifts, const Rewards& rewards) {
  for (const Reward& reward : rewards) {
    gifts.Set(reward.Type, reward.Amount);
    if (reward.Type >= InventoryItemType::Stars && reward.Type <= InventoryItemType::PiggyBank)
      LogManager::Warning(LogTags::Events, "Error creating SendChest Event");
  }
}

JsonLevelStarChest MakePrizeData(const Rewards& prizes) {
  JsonLevelStarChest data;
  for (const Reward& prize : prizes) {
    data.gifts.Set(prize.Type, prize.Amount);
    if (prize.Type == InventoryItemType::Life) data.gifts.life_refill = 1;
  }
  return data;
}

// Extracts the error code from a store's message, such as `Domain=Store Code=2 "Cancelled" UserInfo={…}`: the
// text from "Code" to the last "UserInfo" in the same line.
std::string ErrorCode(std::string_view error) {
  for (size_t begin = error.find("Code"); begin != error.npos; begin = error.find("Code", begin + 1)) {
    const std::string_view line = error.substr(begin, error.find('\n', begin) - begin);
    const size_t end = line.rfind("UserInfo");
    if (end != line.npos) return std::string(line.substr(0, end + std::string_view("UserInfo").size()));
  }
  return {};
}

int LivesGivenThisWeek(const Team& team) {
  return team.HelpWeek == TessaryDateTime::GetServerWeek() ? int(team.HelpsCount) : 0;
}

double Score(const Team& team) {
  double score = 0;
  for (const auto& [id, member] : team.Members) score += double(member.MaxLevelReached);
  return score;
}

// Returns data about a team that a player has joined or left. `memberCount`: number of members afterwards.
Value TeamChangeData(const Team& team, int64_t memberCount) {
  return Value::Object({{"team_member_count_after", double(memberCount)},
                        {"team_score", Score(team)},
                        {"weekly_helps", LivesGivenThisWeek(team)}});
}

Value CoinInventory(int extraCoins = 0) {
  return Value::Object(
      {{"HC", InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins) + extraCoins}});
}

Value PingResults(const std::array<int, 3>& milliseconds) {
  return Value::Object(
      {{"result1", milliseconds[0]}, {"result2", milliseconds[1]}, {"result3", milliseconds[2]}});
}

// Measures the ping times and then queues an event about a network failure with them. Does nothing if no
// service receives events. `subject`: the failed commands, or the type of the error.
void QueueWithPing(const char* name, std::string subject, std::string details) {
  if (!*LumoAnalytics::Facade) return;
  NetworkHelper::RequestPing([=](const PingTimes& times) {
    JsonExtraData data(Value::Object({{"ping", Value::Object({{"google", PingResults(times.PublicPage)},
                                                              {"tavo", PingResults(times.GameServer)}})}}));
    Queue(name, NextLevel(), {}, std::move(data), subject, details);
  });
}

// Queues an event about a failed request, unless the device is offline.
void QueueServerEvent(const char* name, const std::string& commands, std::string details) {
  if (commands.empty() || !NetworkHelper::IsThereConnection()) return;
  QueueWithPing(name, commands, std::move(details));
}

std::string Truncate(const std::string& text) { return std::string(engine::TruncateText(text, 100)); }

std::string IdText(std::optional<int64_t> id) { return id ? std::to_string(*id) : std::string(); }

template <class Record>
std::shared_ptr<const Record> Copy(const Record& data) {
  return std::make_shared<const Record>(data);
}

}  // namespace

void EventSender::SendLevelStartEvent(int levelNo, const std::string& startType,
                                      const std::string& levelName) {
  AddToQueue("LevelStart", levelNo, NextLevel(), User(), startType, levelName, {});
  LumoAnalytics::SendRetentionEvents();
}

void EventSender::SendBoosterUse(const std::string& name) {
  const Attempt& attempt = LevelBuilder::ActiveLevel()->Attempt;
  AddToQueue("BoosterUse", attempt.LevelNo, NextLevel(), User(), name, attempt.Name, {});
}

void EventSender::SendLevelEndEvent(const JsonLevelEndData& data) {
  AddToQueue("_custom", {}, {}, "level_end", {}, {}, Copy(data));
  if (data.level == 25 && data.result > 0) LumoAnalytics::SendD1Level25();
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
  Queue("StarChest", NextLevel(), {}, MakePrizeData(rewards));
}

void EventSender::SendDailyBonusEvent(InventoryItemType itemType, int amount) {
  JsonDailyBonus data;
  data.gifts.Set(itemType, amount);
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
  data.if_life_refill = OutOfLivesDialog::RefillStatus();
  data.transaction_id = purchase.TransactionId;
  data.orderId = purchase.OrderId;
  Queue(purchase.Success ? "PurchaseSuccess" : "PurchaseFail", GetActiveLevelNo(), purchase.CoinsBefore,
        std::move(data), purchase.Product.Price, purchase.Product.Currency);
}

void EventSender::SendBuyCoinsDialogOpenEvent(int hcBeforePurchase, const std::string& triggerReason) {
  JsonBuyCoinsData data;
  data.if_life_refill = OutOfLivesDialog::RefillStatus();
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

void EventSender::SendCLRewardClaimEvent(const Rewards& prizes) {
  Queue("CLRewardClaim", NextLevel(), {}, MakePrizeData(prizes));
}

void EventSender::SendStClaimEvent(int64_t eventId, int rank, const Rewards& prizes) {
  Queue("STClaim", NextLevel(), rank, MakePrizeData(prizes), UserIdHelper::Instance()->NickName(),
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

void EventSender::SendFriendsAnalyticsEvent() {
  static engine::PerRun<bool> wasSent{false};
  if (wasSent) return;
  wasSent = true;
  const FacebookLeaderboardDAO& friends = *FacebookLeaderboardDAO::Instance();
  AddToQueue("FriendStatus", NextLevel(), std::max(0, friends.GetHighestFriendLevel()), User(),
             std::to_string(std::max(0, friends.GetFacebookFriendsCount())), {}, {});
}

// --- Names and teams ---

void EventSender::SendNickEvent(const std::string& nickName, NicknamePurpose createType) {
  JsonExtraData data(Value::Object({{"country", ""}, {"inventory", CoinInventory()}}));
  Queue("Nickname", NextLevel(), int(createType), std::move(data), {}, nickName);
}

void EventSender::SendNickEvent(const SocialUser& user, NicknamePurpose createType) {
  JsonExtraData data(Value::Object(
      {{"country", user.Country}, {"inventory", CoinInventory(SalesData::TeamPrize->CostInCoins)}}));
  Queue("Nickname", NextLevel(), int(createType), std::move(data), IdText(user.TeamId), user.Nick);
}

void EventSender::SendCreateTeamEvent(const Value& request, const SocialUser& user) {
  const std::string description = RegexLib::GetAvailableCharacters(request["desc"].AsString());
  const int isClosed = int(request["closed"].AsNumber());
  JsonExtraData data(Value::Object({{"required_level", request["level"]},
                                    {"country", user.Country},
                                    {"badge_id", request["badge"]},
                                    {"team_description", description},
                                    {"inventory", CoinInventory()}}));
  Queue("TeamCreate", NextLevel(), isClosed, std::move(data), IdText(user.TeamId),
        request["name"].AsString());
}

void EventSender::SendTeamJoinEvent(const Team& team, const std::string& joinType,
                                    std::optional<int> referral, std::optional<int64_t> userId) {
  JsonExtraData data(TeamChangeData(team, int64_t(team.Members.size())));
  Queue("TeamJoin", NextLevel(), referral, std::move(data), IdText(team.Id), joinType,
        userId ? IdText(userId) : User());
  AttributionEventHelper::SendTeamJoinEvent();
  FacebookEvents::SendCompletedRegistration();
}

void EventSender::SendTeamLeaveEvent(const Team& team, int64_t userId, bool kicked) {
  JsonExtraData data(TeamChangeData(team, team.Count - 1));
  data.Extra.Set("team_leader_id", double(team.Manager));
  const std::string leaveType = kicked ? "Kick" : "Leave";
  Queue("TeamLeave", NextLevel(), {}, std::move(data), IdText(team.Id), leaveType, IdText(userId));
}

void EventSender::SendTeamEditEvent(const Team& before, const std::string& description, int level,
                                    bool isClosed) {
  JsonExtraData data(
      Value::Object({{"country", before.Country},
                     {"badge_id", before.Badge},
                     {"team_description", RegexLib::GetAvailableCharacters(description)},
                     {"team_description_before", RegexLib::GetAvailableCharacters(before.Desc)},
                     {"required_level", level},
                     {"required_level_before", double(before.Level)},
                     {"team_type_before", int(before.Closed)}}));
  Queue("TeamEdit", NextLevel(), isClosed, std::move(data), IdText(before.Id), User());
}

void EventSender::SendLifeAskEvent(const Team& team, const std::string& messageId) {
  JsonExtraData data(
      Value::Object({{"team_member_count", double(team.Count)}, {"weekly_helps", LivesGivenThisWeek(team)}}));
  Queue("LifeAsk", NextLevel(), {}, std::move(data), IdText(team.Id), messageId);
  AttributionEventHelper::SendLifeAskEvent();
}

void EventSender::SendLifeHelpEvent(const Team& team, const std::string& messageId) {
  JsonExtraData data(Value::Object({{"team_member_count", double(team.Count)},
                                    {"weekly_helps", LivesGivenThisWeek(team) + 1},
                                    {"inventory", CoinInventory()}}));
  Queue("LifeHelp", NextLevel(), {}, std::move(data), IdText(team.Id), messageId);
}

void EventSender::SendLifeInboxErrorEvent(int64_t teamId, const std::string& host) {
  AddToQueue("LifeInboxError", NextLevel(), {}, User(), teamId ? IdText(teamId) : std::string(), host, {});
}

// --- Servers ---

void EventSender::SendServerTimeOutEvent(const std::string& commands, int timeout) {
  QueueServerEvent("ServerTimeout", commands, std::to_string(timeout));
}

void EventSender::SendServerErrorEvent(const std::string& commands, const std::string& error) {
  QueueServerEvent("ServerError", commands, Truncate(error));
}

void EventSender::SendServerAbortEvent(const std::string& commands) {
  QueueServerEvent("ServerAbort", commands, "Aborted");
}

void EventSender::SendSocketDisconnectedEvent(const std::string& error, const std::string& message) {
  QueueWithPing("SocketDisconnected", error, Truncate(message));
}

void EventSender::SendSocketConnectionErrorEvent(int timeout) {
  QueueWithPing("SocketConnectionError", {}, std::to_string(timeout));
}

void EventSender::SendEventThreaded(const std::string& name, std::optional<int> level,
                                    std::optional<int> value, const std::string& text1,
                                    const std::string& text2, const std::string& text3) {
  AddToQueue(name, level, value, text1, text2, text3, {});
}

}  // namespace game
