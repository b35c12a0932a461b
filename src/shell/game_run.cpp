#include "shell/game_run.h"

#include "analytics/statistics_manager.h"
#include "engine/files.h"
#include "engine/loop.h"

namespace game {
namespace {

std::unique_ptr<PlayerData> OpenData() {
  const engine::Files& files = engine::Files::Current();
  return files.OnDisk() ? PlayerData::Open(files.DataFolder() / "game.db") : std::make_unique<PlayerData>();
}

}  // namespace

GameRun::GameRun() : Data(OpenData()) {}

GameRun::~GameRun() {
  engine::Loop::Instance()->RemoveAll();
  StatisticsManager::Clear();
}

}  // namespace game
