#include "app/game_run.h"

#include "analytics/facebook_events.h"
#include "analytics/statistics_manager.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/texts.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr std::string_view openAlready = "Message_OpenAlready", noStorage = "Message_NoStorage";

// What fails here ends the game before it can show anything, so the failure speaks to the player.
std::unique_ptr<PlayerData> OpenData() {
  const engine::Files& files = engine::Files::Current();
  if (!files.OnDisk()) return std::make_unique<PlayerData>();
  try {
    return PlayerData::Open(files.DataFolder() / DatabaseManager::DbName);
  } catch (const std::exception& error) {
    LogManager::Error(LogTags::DatabaseManager, error.what());
    const auto* database = dynamic_cast<const SqliteException*>(&error);
    engine::SetLanguage(UserSettings::ExtractLanguage(engine::SystemLocale()));
    throw std::runtime_error(engine::Term(database && database->IsInUse() ? openAlready : noStorage));
  }
}

}  // namespace

GameRun::GameRun() : Data(OpenData()) {
  Data->Inventory.CoinsSpent.Subscribe(FacebookEvents::SendSpentCredits);
  engine::Application* application = engine::Application::Instance();
  if (!application) return;
  application->MayComeBack = [told = false]() mutable {
    const bool free = !DatabaseManager::Instance() || DatabaseManager::Instance()->Reopen();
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
