#include "shell/initial_scene_controller.h"

#include <algorithm>

#include "analytics/statistics_manager.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "engine/clock.h"
#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<InitialSceneController> registered{"InitialSceneController"};

constexpr int narrowest = 800;  // pixels; below that nothing is gained
constexpr float part = 0.8f;

void TakeConfig(const engine::HttpResponse& response) {
  try {
    if (!response.Good()) throw engine::ValueError(response.Error.empty() ? "no document" : response.Error);
    Constants::Config = BriskletConfig::Parse(response.Body);
    LogManager::Debug(LogTags::BaseModule, "load config success. data:{0}", response.Body);
  } catch (const engine::ValueError& error) {
    LogManager::Debug(LogTags::BaseModule, "load config failed. data:{0}", error.what());
    StatisticsManager::Tell(&IEventStatistics::OnLoadConfigFailed, "LoadConfigFailed", error.what());
  }
}

}  // namespace

void InitialSceneController::OnCreated() {
  LogManager::EnableNativeLogs();
  LogManager::Debug(LogTags::InitialManager, "Initial Scene Started @:{0}",
                    engine::Clock::Current().SinceStart());
  LogManager::Debug(LogTags::InitialManager, "Current Game Version is: {0}", Constants::ClientVersion);
  StatisticsManager::Tell(&IEventStatistics::Init);
}

void InitialSceneController::OnStart() { StartRoutine(GoOn()); }

// The splash picture is drawn once before anything takes time.
engine::Routine InitialSceneController::GoOn() {
  const engine::PixelSize display = engine::Camera::Screen(), drawn = DrawnSize(display);
  LogManager::Debug(LogTags::InitialManager, "Resolution of device: {0}x{1}", display.Height, display.Width);
  if (auto* application = engine::Application::Instance(); application && drawn != display)
    application->SetScreenSize(drawn);
  LoadConfig();
  co_await engine::EndOfFrame();
  engine::Loop::Instance()->LoadScene("StartScene");
}

engine::PixelSize InitialSceneController::DrawnSize(engine::PixelSize display) {
  if (display.Width <= narrowest) return display;
  const int width = int(std::max(float(display.Width) * part, float(narrowest)));
  return {width, width * display.Height / display.Width};
}

// Nothing waits for it: until it arrives, and when it never does, the defaults hold.
void InitialSceneController::LoadConfig() {
  const std::string address = Address("Config");
  if (!address.empty()) engine::Http::Current().Send({.Url = address, .OnDone = TakeConfig});
}

}  // namespace game
