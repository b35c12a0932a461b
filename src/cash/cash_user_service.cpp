#include "cash/cash_user_service.h"

#include "analytics/conversion_data_service.h"
#include "backend/network_helper.h"
#include "cash/cash_server_service.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "engine/preferences.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"
#include "shell/signal_bus.h"
#include "shell/task.h"

namespace game {
namespace {

constexpr std::string_view UserKey = "CashUserPref";
// Time limit for the attribution service, in seconds.
constexpr double AttributionTimeout = 30;

bool IsOrganic(const AttributionConversionData& data) {
  return engine::LowerCaseAscii(data.af_status) == "organic";
}

bool HasAttributionService() { return !Key("Conversion").empty(); }

// Ends the decision. Organic players, who didn't come through a campaign, earn no money.
void NotifyDecision(bool earnsMoney) {
  const std::function<void()>& onDecided =
      earnsMoney ? *CashUserService::OnNonOrganic : *CashUserService::OnOrganic;
  if (onDecided) onDecided();
}

}  // namespace

// Starts to find out whether the player earns money.
void CashUserService::StartEstimateCash() {
  const std::optional<UserEntity> stored = LoadCashUser();
  if (CashServerService::HasServer() && stored)
    LogIn(*stored);
  else if (CashServerService::HasServer() && HasAttributionService())
    RegisterWhenAttributed();
  else
    NotifyDecision(false);
  ConversionSdkController::Init();  // campaigns also count players who earn no money
}

void CashUserService::LogIn(const UserEntity& user) {
  CashServerService::Login(user.Token, [](const UserEntity* current) {
    if (current) SaveLogin(*current);
    NotifyDecision(current && current->EarnsMoney());
  });
}

// Creates an account as soon as the attribution service has reported whether the player came through a
// campaign.
void CashUserService::RegisterWhenAttributed() {
  engine::RoutineHandle timeout = StartTask(GiveUpLater(), LifeTime::App);
  SignalBus::Attribution->OnReceiveConversionData.Subscribe(
      [timeout](const AttributionConversionData& data) mutable {
        SignalBus::Attribution->OnReceiveConversionData.Clear();
        timeout.Stop();
        Register(IsOrganic(data));
      });
}

// If the attribution service doesn't respond in time, registers the player as organic, which means that they
// earn no money. Without a network connection, creates no account, so that the game tries again at its next
// launch.
engine::Routine CashUserService::GiveUpLater() {
  co_await engine::NextFrame();
  const double end = engine::Loop::Instance()->Now() + AttributionTimeout;
  co_await engine::Until(
      [end] { return engine::Loop::Instance()->Now() >= end || !NetworkHelper::IsThereConnection(); });
  SignalBus::Attribution->OnReceiveConversionData.Clear();
  if (NetworkHelper::IsThereConnection())
    Register(true);
  else
    NotifyDecision(false);
}

void CashUserService::Register(bool organic) {
  LogManager::Debug(LogTags::BaseModule, "Registering an account. Organic: {0}", organic);
  CashServerService::Register(organic, [organic](const UserEntity* user) {
    // Don't store an account without a token, so that the game requests a new account at its next launch.
    const bool isRegistered = user && !user->Token.empty();
    if (isRegistered) HandleUserEntity(*user);
    NotifyDecision(!organic && isRegistered);
  });
}

// --- The account ---

std::optional<UserEntity> CashUserService::LoadCashUser() {
  return ReadEntity<UserEntity>(engine::Preferences::Current().GetString(UserKey));
}

void CashUserService::HandleUserEntity(UserEntity user) {
  user.FullToken = user.Token;
  const size_t point = user.FullToken.find('.');
  user.TokenPrefix = user.FullToken.substr(0, point);
  user.Token = user.FullToken.substr(point + 1);  // the whole token if it has no dot
  SaveCashUser(user);
}

// Stores the account that a login has returned, but keeps the token from the registration.
void CashUserService::SaveLogin(UserEntity user) {
  const UserEntity stored = LoadCashUser().value_or(UserEntity());
  user.Token = stored.Token;
  user.FullToken = stored.FullToken;
  user.TokenPrefix = stored.TokenPrefix;
  SaveCashUser(user);
}

void CashUserService::SaveCashUser(const UserEntity& user) {
  engine::Preferences& preferences = engine::Preferences::Current();
  preferences.SetString(UserKey, WriteEntity(user));
  preferences.Save();
}

}  // namespace game
