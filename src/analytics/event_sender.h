// Reports analytics events in the order in which they happened.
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

// Reports analytics events. An event has a name and optional data: a level, a number, up to three strings
// (usually with the player's id first) and a record. Events stay in the queue until an analytics service is
// connected.
//
// Sources: event_sender.cpp (the queue), event_catalogue.cpp (the events).
struct EventSender {
  // --- Events, which must be reported on the main thread ---

  // Reports the start of a level. `startType`: see Attempt::StartType.
  static void SendLevelStartEvent(int levelNo, const std::string& startType, const std::string& levelName);
  // Reports that the player has used one of their boosters or special items.
  static void SendBoosterUse(const std::string& name);
  static void SendLevelEndEvent(const JsonLevelEndData& data);
  // Reports that the player has spent coins, or had too few. `lifeRefillStatus`: why the player needed lives
  // (OutOfLivesDialog::RefillStatus).
  static void SendSpendingData(const std::string& type, int coinsBeforePurchase, int costInCoins,
                               bool success, const std::string& lifeRefillStatus = {});
  // Report that the player has opened a chest or picked a daily bonus card.
  static void SendTavoChestEvent(const Rewards& rewards);
  static void SendStarChestEvent(const Rewards& rewards);
  static void SendDailyBonusEvent(InventoryItemType itemType, int amount);
  // A real-money purchase, successful or not. `TriggerReason`: why the shop was open.
  struct Purchase {
    bool Success = false;
    BillingProduct Product{};
    std::string TransactionId{}, OrderId{};
    int CoinsBefore = 0;
    std::string Error{}, TriggerReason{};
  };
  static void SendPurchaseAnalyticsData(const Purchase& purchase);
  // Reports that the shop was opened. `triggerReason`: why it was opened.
  static void SendBuyCoinsDialogOpenEvent(int hcBeforePurchase, const std::string& triggerReason);
  // Report that the player has logged in to or out of Facebook. `maxLevelBefore` and `userIdBefore` are the
  // values before the change.
  static void SendFacebookConnectEvent(int maxLevelBefore, const std::string& userIdBefore,
                                       const std::string& referrer);
  static void SendFacebookDisconnectEvent(int maxLevelBefore, const std::string& logoutFbId,
                                          const std::string& userIdBefore);
  static void SendChangeNameEvent(const std::string& oldName, const std::string& newName);
  // Purpose of a nickname. Sent as a number, so the order must not change.
  enum class NicknamePurpose { JoinTeam, CreateTeam, ChampionsLeague, StarTournament };
  // Reports that the player has chosen a nickname for an event.
  static void SendNickEvent(const std::string& nickName, NicknamePurpose createType);
  // Report that the player has claimed a prize of the champions league, the star tournament or the team
  // tournament.
  static void SendCLRewardClaimEvent(const Rewards& prizes);
  static void SendStClaimEvent(int64_t eventId, int rank, const Rewards& prizes);
  static void SendTtClaimEvent(int64_t eventId, int rank, const JsonTeamTournament& prizes);
  // Reports that the player has opened the team chest, or that it wasn't filled in time. `rewards`: contents
  // of an opened chest.
  static void SendTeamChestEvent(int64_t teamId, int64_t eventId, int progress, int target,
                                 const std::optional<Rewards>& rewards);
  // Reports that a closed team has accepted or rejected the player's join request.
  static void SendJoinRequestResponseEvent(bool accept, std::optional<int64_t> teamId,
                                           std::optional<int64_t> teamLeaderId);
  // Reports that a team suggested to the player was already full.
  static void SendSuggestedTeamFullEvent(int64_t teamId, int timePassed);
  // Reports how many friends play the game, once per run.
  static void SendFriendsAnalyticsEvent();
  // Reports that the player has chosen a nickname to create or join a team.
  static void SendNickEvent(const SocialUser& user, NicknamePurpose createType);
  // Reports that the player has created a team. `request`: the request sent to the server.
  static void SendCreateTeamEvent(const engine::Value& request, const SocialUser& user);
  // Reports that a player has joined a team: this device's player, unless `userId` is set. `joinType` and
  // `referral`: see JoinReason.
  static void SendTeamJoinEvent(const Team& team, const std::string& joinType,
                                std::optional<int> referral = {}, std::optional<int64_t> userId = {});
  // Reports that a player has left a team or has been kicked out.
  static void SendTeamLeaveEvent(const Team& team, int64_t userId, bool kicked);
  // Reports changes to a team. `before`: the team before the changes.
  static void SendTeamEditEvent(const Team& before, const std::string& description, int level, bool isClosed);
  // Reports that the player has asked the team for lives.
  static void SendLifeAskEvent(const Team& team, const std::string& messageId);
  // Reports that the player has given a life to a team member.
  static void SendLifeHelpEvent(const Team& team, const std::string& messageId);
  // Reports that a life received from the teams server couldn't be added to the inbox, because it had no id.
  static void SendLifeInboxErrorEvent(int64_t teamId, const std::string& host);
  // Report a failed request to the game server, or a failed connection to the teams server. The events are
  // queued with a delay, because they contain ping times that have to be measured first.
  static void SendServerTimeOutEvent(const std::string& commands, int timeout);
  static void SendServerErrorEvent(const std::string& commands, const std::string& error);
  static void SendServerAbortEvent(const std::string& commands);
  static void SendSocketDisconnectedEvent(const std::string& error, const std::string& message);
  static void SendSocketConnectionErrorEvent(int timeout);
  // Reports an event for which this class has no function of its own.
  static void SendEventThreaded(const std::string& name, std::optional<int> level = {},
                                std::optional<int> value = {}, const std::string& text1 = {},
                                const std::string& text2 = {}, const std::string& text3 = {});

  // --- The queue ---

  // Adds an event to the end of the queue. If the queue is full, the oldest event is dropped. `level`: if the
  // player is in the champions league, the level of the current stage is sent instead, as a negative number.
  // If `jsonData` is null, certain events, such as "LevelStart", get a default record.
  static void AddToQueue(const std::string& name, std::optional<int> level, std::optional<int> value,
                         const std::string& text1, const std::string& text2, const std::string& text3,
                         std::shared_ptr<const JsonEventData> jsonData);
  // Starts a thread that sends the events in the queue.
  static void Start();
  // Stops the thread and sends the remaining events.
  static void Dispose();

  // An event that couldn't be sent, because no analytics service was connected when its turn came. These
  // events are kept for tests; the game doesn't send them later. The members are called as in the requests of
  // the analytics service.
  struct CachedEvent {
    std::string n;              // name
    std::optional<int> l, v;    // level and value
    std::string st1, st2, st3;  // texts
    std::string data;           // JSON object, or empty
  };
  static std::deque<CachedEvent> CachedEvents();

  static constexpr size_t MaxEvents = 2000;
};

}  // namespace game
