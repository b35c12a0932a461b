#include "app/initial_scene_controller.h"

#include "adverts/advertising_manager.h"
#include "analytics/lumo_analytics.h"
#include "analytics/statistics_manager.h"
#include "app/screen_resolution_scaler.h"
#include "cash/cash_comfig_help.h"
#include "cash/cash_user_service.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "engine/value.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<InitialSceneController> registered{"InitialSceneController"};

// Throws a ValueError if the response doesn't contain a configuration.
BriskletConfig ReadConfig(const engine::HttpResponse& response) {
  if (response.IsSuccess()) return BriskletConfig::Parse(response.Body);
  throw engine::ValueError(response.Error.empty() ? "no document" : response.Error);
}

void OnDownloadDataCompleted(const engine::HttpResponse& response) {
  try {
    Constants::Config = ReadConfig(response);
    LogManager::Debug(LogTags::BaseModule, "load config success. data:{0}", response.Body);
  } catch (const engine::ValueError& error) {
    LogManager::Debug(LogTags::BaseModule, "load config failed. data:{0}", error.what());
    StatisticsManager::Notify(&IEventStatistics::OnLoadConfigFailed, "LoadConfigFailed", error.what());
  }
}

// Loads the start scene, which does the slow part of the startup. The scene changes in the next frame, so the
// splash screen becomes visible first.
void LoadStartScene(std::string_view result, float timeout) {
  LogManager::Debug(LogTags::InitialManager, "SetResolution Result:{0} Timeout:{1}", result, timeout);
  engine::Loop::Instance()->LoadScene("StartScene");
}

}  // namespace

void InitialSceneController::OnCreated() {
  LogManager::EnableNativeLogs();
  LogManager::Debug(LogTags::InitialManager, "Initial Scene Started @:{0}",
                    engine::Clock::Current().SecondsSinceStart());
  LogManager::Debug(LogTags::InitialManager, "Current Game Version is: {0}", Constants::ClientVersion);
  LumoAnalytics::Prepare();
  StatisticsManager::RegisterProduct();
  StatisticsManager::Notify(&IEventStatistics::Init);
  AdvertisingInit::Init();
  // Decides whether the player can earn money. The start scene waits for the decision.
  CashUserService::OnNonOrganic = CashComfigHelp::OnNonOrganic;
  CashUserService::OnOrganic = CashComfigHelp::OnOrganic;
  CashUserService::StartEstimateCash();
}

void InitialSceneController::OnStart() {
  const engine::PixelSize display = engine::Camera::WindowSize();
  LogManager::Debug(LogTags::InitialManager, "Resolution of device: {0}x{1}", display.Height, display.Width);
  ScreenResolutionScaler::SetResolution(LoadStartScene);
  LoadConfigWithWebClient();
}

// Requests the configuration without waiting for it. Until it arrives, the defaults apply.
void InitialSceneController::LoadConfigWithWebClient() {
  engine::Http::Current().Send({.Url = Address("Config"), .OnDone = OnDownloadDataCompleted});
}

}  // namespace game
