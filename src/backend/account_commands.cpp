#include "backend/account_commands.h"

#include <stdexcept>

#include "analytics/lumo_analytics.h"
#include "backend/backend_caller.h"
#include "backend/consent_helper.h"
#include "backend/fb_connect_and_link_services.h"
#include "backend/sync_full_command.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/user_id_helper.h"

namespace game {
namespace {

constexpr int WelcomeCoins = 100;

// Reports the player's consent. If the server doesn't have it for this account, the player is asked again.
void UpdateConsent(int64_t userId, bool isKnownToServer) {
  ConsentHelper* consent = ConsentHelper::Instance();
  if (!isKnownToServer) {
    consent->AddConsentUser(userId);
    consent->MarkShowConsent();
  }
  consent->SendConsentData();
}

}  // namespace

void LinkDeviceLoginCommand::PerformSuccessOperation(Reply& reply) {
  const auto account = wire::LinkedAccount::Parse(reply.result.value_or(""));
  if (!account) return _onComplete(false);
  FbConnectAndLinkServices::SwitchUser(account->UserId, account->Token, {}, {});
  SyncFullCommand::FetchAccountProgress(_onComplete);
}

void ConnectToFacebookCommand::Fill(Message& message) {
  if (_facebookToken.empty()) throw std::runtime_error("Not connected to FB");
  message.fbToken = _facebookToken;
  message.autoLoginId = LumoAnalytics::GetDeviceId();
}

void ConnectToFacebookCommand::PerformSuccessOperation(Reply& reply) {
  constexpr int newUser = 1;
  if (!reply.user || reply.user->userId <= 0) throw wire::Error("the account is missing");
  wire::UserMetaData& account = *reply.user;
  // The response may omit tokens that this device already has.
  if (account.token.empty()) account.token = UserIdHelper::Instance()->TokenOf(account.userId);
  if (account.fbToken.empty()) account.fbToken = _facebookToken;
  // A switch to another account would delete progress that the server doesn't have yet.
  const bool isOtherAccount = account.userId != UserIdHelper::Instance()->UserId;
  const bool wouldLoseProgress = isOtherAccount && SyncFullCommand::IsItReallyNeeded();
  if (wouldLoseProgress) return FailedAndNoReply(false);
  const bool hasSwitched =
      FbConnectAndLinkServices::SwitchUser(account.userId, account.token, account.fbId, account.fbToken);
  const int coins = reply.newFBUser == newUser ? WelcomeCoins : 0;
  if (coins > 0) InventoryHelper::Instance()->AddItemAmount(InventoryItemType::Coins, coins, true);
  UpdateConsent(account.userId, reply.consentAccepted == 1);
  _onComplete(true, hasSwitched, coins);
}

void ConsentAddCommand::Fill(Message& message) {
  message.timestamp = _timestamp;
  message.userId = _userId;
}

void ConsentAddCommand::PerformSuccessOperation(Reply& reply) {
  ConsentHelper::Instance()->ConsumeConsentUser(reply.userId);
}

void ConsentAddCommand::FailedAndNoReply(bool) { ConsentHelper::Instance()->TrySendCommandsAgain(); }

}  // namespace game
