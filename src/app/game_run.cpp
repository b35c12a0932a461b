#include "app/game_run.h"

#include "analytics/statistics_manager.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "shell/log_manager.h"

namespace game {
namespace {

std::unique_ptr<PlayerData> OpenData() {
  const engine::Files& files = engine::Files::Current();
  if (!files.OnDisk()) return std::make_unique<PlayerData>();
  try {
    return PlayerData::Open(files.DataFolder() / "game.db");
  } catch (const SqliteException& error) {
    if (error.IsInUse()) throw std::runtime_error("the game is open already");
    throw;
  }
}

}  // namespace

GameRun::GameRun() : Data(OpenData()) {}

GameRun::~GameRun() {
  engine::Loop::Instance()->RemoveAll();
  StatisticsManager::Clear();
  LogManager::Quit();
}

}  // namespace game
