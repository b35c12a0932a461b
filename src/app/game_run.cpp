#include "app/game_run.h"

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

constexpr std::string_view openAlready = "Message_OpenAlready", noStorage = "Message_NoStorage";

// A failure here ends the game before it can show anything, so the exception has a text for the player.
std::unique_ptr<PlayerData> OpenData() {
  const engine::Files& files = engine::Files::Current();
  if (!files.OnDisk()) return std::make_unique<PlayerData>();
  try {
    auto data = PlayerData::Open(files.DataFolder() / DatabaseManager::DbName);
    data->Database.WaitForDisk(false);  // until the run has begun
    return data;
  } catch (const std::exception& error) {
    LogManager::Error(LogTags::DatabaseManager, error.what());
    const auto* database = dynamic_cast<const SqliteException*>(&error);
    engine::SetLanguage(engine::LanguageFor(engine::SystemLocales()));
    throw std::runtime_error(engine::Term(database && database->IsInUse() ? openAlready : noStorage));
  }
}

// Time until which the player isn't told again that the disk is full.
engine::PerRun<double> quietUntil{0};

void TellOfNoRoom() {
  const double now = engine::Clock::Current().SinceStart();
  if (now < quietUntil || !ToastManager::Instance()) return;
  quietUntil = now + 30;
  ToastManager::Say("Error_NoRoom");
}

std::unique_ptr<TessaryNativeTools> MakeDevice(const Platform& platform) {
  return platform.Device ? platform.Device() : std::make_unique<EditorTessaryNativeTools>();
}

// Connects the platform's libraries. Services without a library keep their defaults.
void Connect(const Platform& platform) {
  const auto put = [](auto& place, const auto& library) {
    if (library) place = library;
  };
  put(AdMediationAgent::Service, platform.Adverts);
  put(FacebookSession::Instance()->Windows, platform.Facebook);
  put(LumoAnalytics::Facade, platform.Analytics);
  put(ServiceLibraries, platform.Services);
  if (platform.Store)
    AndroidBillingProxy::LibraryFactory = [store = platform.Store](auto...) { return store; };
}

}  // namespace

// The constructors of the members create tables. As in OpenData, this doesn't wait for the disk.
GameRun::GameRun(const Platform& platform) : Data(OpenData()), Device(MakeDevice(platform)) {
  Connect(platform);
  Data->Database.WaitForDisk(true);
  Data->Database.NoRoom.Subscribe(TellOfNoRoom);
  Data->Inventory.CoinsSpent.Subscribe(FacebookEvents::SendSpentCredits);
  Data->Resets.AccountReset.Subscribe([](int64_t) { LevelBuilder::Reset(); });
  engine::Application* application = engine::Application::Instance();
  if (!application) return;
  application->MayComeBack = [told = false]() mutable {
    const bool free = DatabaseManager::Instance()->Reopen();
    if (!free && !told) engine::Application::ShowMessage("Brisklet", engine::Term(openAlready));
    told = !free;
    return free;
  };
}

GameRun::~GameRun() {
  engine::Loop::Instance()->RemoveAll();
  StatisticsManager::Clear();
  LogManager::Quit();
}

}  // namespace game
