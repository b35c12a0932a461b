#include "cash/cash_user_service.h"

#include <algorithm>
#include <cctype>

#include "analytics/conversion_data_service.h"
#include "backend/network_helper.h"
#include "cash/cash_server_service.h"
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
  return std::ranges::equal(data.af_status, std::string_view("organic"),
                            [](unsigned char a, char b) { return std::tolower(a) == b; });
}

}  // namespace

void CashUserService::StartEstimateCash() {
  if (!CashServerService::HasServer()) {
    NotifyDecision(true);
  } else if (const auto stored = LoadCashUser()) {
    CashServerService::Login(stored->Token, [](const UserEntity* user) {
      if (user) SaveLogin(*user);
      NotifyDecision(!user || user->N1 != 0);
    });
  } else if (Key("Conversion").empty()) {
    NotifyDecision(true);
  } else {
    engine::RoutineHandle timeout = StartTask(GiveUpLater(), LifeTime::App);
    SignalBus::Attribution->OnReceiveConversionData.Subscribe(
        [timeout](const AttributionConversionData& data) mutable {
          SignalBus::Attribution->OnReceiveConversionData.Clear();
          timeout.Stop();
          Register(IsOrganic(data));
        });
  }
  ConversionSdkController::Init();  // campaigns also count players who earn no money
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
    NotifyDecision(true);
}

void CashUserService::Register(bool organic) {
  LogManager::Debug(LogTags::BaseModule, "Registering an account. Organic: {0}", organic);
  CashServerService::Register(organic, [organic](const UserEntity* user) {
    // Don't store an account without a token, so that the game requests a new account at its next launch.
    const bool isRegistered = user && !user->Token.empty();
    if (isRegistered) HandleUserEntity(*user);
    NotifyDecision(organic || !isRegistered);
  });
}

void CashUserService::NotifyDecision(bool organic) {
  const std::function<void()>& onDecided = organic ? *OnOrganic : *OnNonOrganic;
  if (onDecided) onDecided();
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
