#include "app/game_run.h"

#include "analytics/event_sender.h"
#include "analytics/facebook_events.h"
#include "analytics/statistics_manager.h"
#include "board/level_builder.h"
#include "engine/application.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/texts.h"
#include "shell/log_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

constexpr std::string_view alreadyOpenTerm = "Message_OpenAlready", noStorageTerm = "Message_NoStorage";

// Ends the game before it can show a dialog, so the exception contains a message for the player.
[[noreturn]] void FailToOpen(const std::exception& error, std::string_view messageTerm) {
  LogManager::Error(LogTags::DatabaseManager, error.what());
  engine::SetLanguage(engine::LanguageFor(engine::SystemLocales()));
  throw std::runtime_error(engine::Term(messageTerm));
}

std::unique_ptr<PlayerData> OpenData() {
  const engine::Files& files = engine::Files::Current();
  if (!files.IsOnDisk()) return std::make_unique<PlayerData>();
  try {
    auto data = PlayerData::Open(files.DataFolder() / DatabaseManager::DbName);
    data->Database.SetSynchronous(false);  // the constructor of GameRun turns this on again
    return data;
  } catch (const SqliteException& error) {
    FailToOpen(error, error.IsInUse() ? alreadyOpenTerm : noStorageTerm);
  } catch (const std::exception& error) {
    FailToOpen(error, noStorageTerm);
  }
}

// Called before the game returns to the foreground. Returns false as long as another running game is using
// the data. `isReported`: whether the player has already been told.
bool ReopenData(bool& isReported) {
  const bool isFree = DatabaseManager::Instance()->Reopen();
  if (!isFree && !isReported) engine::Application::ShowMessage("Brisklet", engine::Term(alreadyOpenTerm));
  isReported = !isFree;
  return isFree;
}

// Earliest time of the next warning that the disk is full.
engine::PerRun<double> nextWarningAt{0};
constexpr double WarningInterval = 30;  // seconds

void ShowDiskFull() {
  const double now = engine::Clock::Current().SecondsSinceStart();
  if (now < nextWarningAt || !ToastManager::Instance()) return;
  nextWarningAt = now + WarningInterval;
  ToastManager::ShowTerm("Error_NoRoom");
}

std::unique_ptr<TessaryNativeTools> MakeNativeTools(const Platform& platform) {
  return platform.Device ? platform.Device() : std::make_unique<EditorTessaryNativeTools>();
}

// Connects the platform's services. Services that the platform doesn't provide keep their defaults.
void ConnectLibraries(const Platform& platform) {
  const auto connect = [](auto& service, const auto& library) {
    if (library) service = library;
  };
  connect(AdMediationAgent::Service, platform.Adverts);
  connect(FacebookSession::Instance()->Sdk, platform.Facebook);
  connect(LumoAnalytics::Facade, platform.Analytics);
  connect(SendToLibrary, platform.Services);
  if (platform.Store)
    AndroidBillingProxy::LibraryFactory = [store = platform.Store](auto...) { return store; };
}

}  // namespace

// Opens the player's data. Synchronous writing stays off until the database tables exist, so that startup
// doesn't wait for the disk.
GameRun::GameRun(const Platform& platform) : Data(OpenData()), Device(MakeNativeTools(platform)) {
  ConnectLibraries(platform);
  Data->Database.SetSynchronous(true);
  Data->Database.DiskFull.Subscribe(ShowDiskFull);
  Data->Inventory.CoinsSpent.Subscribe(FacebookEvents::SendSpentCredits);
  Data->Resets.AccountDataDeleted.Subscribe([](int64_t) { LevelBuilder::Reset(); });
  if (engine::Application* application = engine::Application::Instance())
    application->CanResume = [isReported = false]() mutable { return ReopenData(isReported); };
}

GameRun::~GameRun() {
  engine::Loop::Instance()->RemoveAll();
  EventSender::Dispose();  // FocusListener has done this, unless the player quit before it was created
  StatisticsManager::Clear();
  LogManager::Quit();
}

}  // namespace game
