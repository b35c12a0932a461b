// The queue of analytics events: what happens in the game, in the order in which it happened.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "analytics/json_event_data.h"
#include "analytics/json_level_end_data.h"
#include "data/reward.h"
#include "store/billing_product.h"

namespace game {

struct SocialUser;
struct Team;

// Each event has a name, may have a level, a number and up to three texts (the first one is the player's id),
// and may carry a record. Events only wait here: nothing is sent as long as no analytics service is
// connected.
//
// Sources: event_sender.cpp (the queue), event_catalogue.cpp (the events).
struct EventSender {
  // --- Events. All of them are to be reported on the main thread. ---

  // A level begins, entered in that way (Attempt::StartType).
  static void SendLevelStartEvent(int levelNo, const std::string& startType, const std::string& levelName);
  // A special item or booster of the player's own was used.
  static void SendBoosterUse(const std::string& name);
  // A level has ended, and its dialog was left.
  static void SendLevelEndEvent(const JsonLevelEndData& data);
  // Coins were spent on something, or would have been if there had been enough. `lifeRefillStatus` tells what
  // the player needed lives for (OutOfLivesDialog::RefillStatus).
  static void SendSpendingData(const std::string& type, int coinsBeforePurchase, int costInCoins,
                               bool success, const std::string& lifeRefillStatus = {});
  // A chest was opened, with that in it; or a card of the daily bonus was taken.
  static void SendTavoChestEvent(const Rewards& rewards);
  static void SendStarChestEvent(const Rewards& rewards);
  static void SendDailyBonusEvent(InventoryItemType itemType, int amount);
  // Something was bought for money, or would have been. `triggerReason` tells why the coin store was open.
  struct Purchase {
    bool Success = false;
    BillingProduct Product{};
    std::string TransactionId{}, OrderId{};
    int CoinsBefore = 0;
    std::string Error{}, TriggerReason{};
  };
  static void SendPurchaseAnalyticsData(const Purchase& purchase);
  // The coin store has opened, for that reason.
  static void SendBuyCoinsDialogOpenEvent(int hcBeforePurchase, const std::string& triggerReason);
  // The player has logged in to Facebook, or out of it. The level and the id are those of before.
  static void SendFacebookConnectEvent(int maxLevelBefore, const std::string& userIdBefore,
                                       const std::string& referrer);
  static void SendFacebookDisconnectEvent(int maxLevelBefore, const std::string& logoutFbId,
                                          const std::string& userIdBefore);
  static void SendChangeNameEvent(const std::string& oldName, const std::string& newName);
  // The player has chosen a nickname, to enter the league (2) or the star tournament (3).
  static void SendNickEvent(const std::string& nickName, int createType);
  // Prizes were taken: of the champions league, and of the tournaments of players and teams.
  static void SendCLRewardClaimEvent(const Rewards& prizes);
  static void SendStClaimEvent(int64_t eventId, int rank, const Rewards& prizes);
  static void SendTtClaimEvent(int64_t eventId, int rank, const JsonTeamTournament& prizes);
  // How far the team's chest is; with what it held once it is opened.
  static void SendTeamChestEvent(int64_t teamId, int64_t eventId, int progress, int target,
                                 const std::optional<Rewards>& rewards);
  // A closed team has answered somebody who wants to join; a team that was suggested is full.
  static void SendJoinRequestResponseEvent(bool accept, std::optional<int64_t> teamId,
                                           std::optional<int64_t> teamLeaderId);
  static void SendSuggestedTeamFullEvent(int64_t teamId, int timePassed);
  // How many friends play the game; once in a run.
  static void SendFriendsAnalyticsEvent();
  // The player has a nickname now, to found a team or join one.
  static void SendNickEvent(const SocialUser& user, bool creates);
  // A team was founded, with what the server was asked for; joined, from where it was found; left or lost;
  // and changed, with what it was before.
  static void SendCreateTeamEvent(const engine::Value& request, const SocialUser& user);
  static void SendTeamJoinEvent(const Team& team, const std::string& joinType,
                                std::optional<int> channel = {}, std::optional<int64_t> userId = {});
  static void SendTeamLeaveEvent(const Team& team, int64_t userId, bool kicked);
  static void SendTeamEditEvent(const Team& before, const std::string& description, int level, bool closed);
  // The team was asked for lives, a member got one, and the inbox can't be read.
  static void SendLifeAskEvent(const Team& team, const std::string& messageId);
  static void SendLifeHelpEvent(const Team& team, const std::string& messageId);
  static void SendLifeInboxErrorEvent(int64_t teamId, const std::string& host);
  // The game server or the teams server failed. How fast the network is goes along, so it takes a while.
  static void SendServerTimeOutEvent(const std::string& commands, int timeout);
  static void SendServerErrorEvent(const std::string& commands, const std::string& error);
  static void SendServerAbortEvent(const std::string& commands);
  static void SendSocketDisconnectedEvent(const std::string& error, const std::string& message);
  static void SendSocketConnectionErrorEvent(int timeout);
  // Any other event.
  static void SendEventThreaded(const std::string& name, std::optional<int> level = {},
                                std::optional<int> value = {}, const std::string& text1 = {},
                                const std::string& text2 = {}, const std::string& text3 = {});

  // --- The queue ---

  // Puts an event at its end. Without a record, some events get one by their name. In the champions league,
  // the level that the stage is takes the place of the player's, below 0. When too many wait, the oldest is
  // dropped.
  static void AddToQueue(const std::string& n, std::optional<int> l, std::optional<int> v,
                         const std::string& st1, const std::string& st2, const std::string& st3,
                         std::shared_ptr<const JsonEventData> jsonData);
  // Sends what waits from now on, on a thread of its own.
  static void Start();
  // Ends that thread and sends what still waits.
  static void Dispose();

  // An event that was taken out of the queue while no service was connected. It is never sent.
  struct CachedEvent {
    std::string n;
    std::optional<int> l, v;
    std::string st1, st2, st3, data;
  };
  static std::deque<CachedEvent> CachedEvents();

  static constexpr size_t MostEvents = 2000;
};

}  // namespace game
