#include "backend/login_command.h"

#include "analytics/attribution_event_helper.h"
#include "analytics/lumo_analytics.h"
#include "analytics/quintera_ab.h"
#include "backend/backend_caller.h"
#include "backend/consent_helper.h"
#include "backend/game_reloader.h"
#include "backend/sync_full_command.h"
#include "data/cloud_service.h"
#include "data/tessary_date_time.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "engine/format.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "social/social_helper.h"

namespace game {
namespace {

void StoreAccount(const wire::UserMetaData& account) {
  UserIdHelper& player = *UserIdHelper::Instance();
  if (player.UserId > 0) {
    if (player.UserId != account.userId)
      LogManager::Error(LogTags::InitCommand, "Backend is changing the user id. Old:{0} New:{1}",
                        player.UserId, account.userId);
    return;
  }
  player.UserId = account.userId;
  player.Token = account.token;
  player.FacebookName.clear();
  player.WriteToDb();
  UserIdChangeListener::UserIdChanged();
  SocialHelper::RefreshUser();
  player.PushTagChanged(Constants::PushUserIdTag, engine::ToText(player.UserId));
}

// Reports the player's consent for this account, unless the server already has it. The consent given before
// the first login on this device counts for that account. For others, the pop-up is due again.
void UpdateConsent(int64_t userId, bool isKnownToServer) {
  ConsentHelper* consent = ConsentHelper::Instance();
  if (!isKnownToServer) consent->AddConsentUser(userId);
  const bool isFirstLogin = !consent->IsInitialConsentAccepted();
  if (isFirstLogin) {
    consent->AcceptInitialConsent();
    consent->UpdateConsentUserTimestamps();
  } else if (!isKnownToServer) {
    consent->MarkShowConsent();
  }
  consent->SendConsentData();
}

}  // namespace

LoginCommand::LoginCommand(CommandList afterLogin)
    : _afterLogin(std::make_shared<CommandList>(std::move(afterLogin))) {
  _pendingLogin = _afterLogin;
}

void LoginCommand::Fill(Message& message) {
  message.autoLoginId = LumoAnalytics::GetDeviceId();
  const CloudUser& cloud = CloudService::Instance()->ActiveCloudUser();
  if (!cloud.IsValid()) return;
  message.cloudUserId = cloud.UserId;
  message.cloudUserToken = cloud.UserToken;
}

void LoginCommand::PerformSuccessOperation(Reply& reply) {
  if (!reply.user || reply.user->userId <= 0) throw wire::Error("the account is missing");
  StoreAccount(*reply.user);
  if (reply.user->restore == 1) {
    RestoreProgress();
  } else {
    TessaryDateTime::UpdateServerTimeAndResetEarnedLifeCount(reply.serverTime, {});
    BackendCaller::Send(std::move(*_afterLogin));
  }
  UpdateConsent(reply.user->userId, reply.consentAccepted == 1);
  if (*LumoAnalytics::Facade)
    AttributionEventHelper::SendInitLogin(LumoAnalytics::GetAnalyticsUserId(),
                                          std::to_string(reply.user->userId));
  QuinteraAB::FetchABTests();
}

// Fetches the progress of an account that was found in the cloud, and only then sends the waiting commands.
void LoginCommand::RestoreProgress() {
  LogManager::Warning(LogTags::InitCommand, "Restore requested.");
  CommandList restoring;
  restoring.Add<SyncFullCommand>([afterLogin = _afterLogin](bool isRestored, bool) {
    BackendCaller::Send(std::move(*afterLogin));
    if (isRestored) GameReloader::ReloadMap();
  });
  BackendCaller::Send(std::move(restoring), {.IsWithinLogin = true});
}

void LoginCommand::FailedAndNoReply(bool) { _afterLogin->FastFail(ReplyReason::InitFailed); }

}  // namespace game
