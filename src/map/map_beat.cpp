#include "map/map_beat.h"

#include "engine/backdrop.h"
#include "engine/loop.h"
#include "map/container_manager.h"
#include "map/map_manager.h"

namespace game {
namespace {

const engine::Register<MapBeat> registered{"MapBeat"};

constexpr float Length = 7.2f;  // of which things move for 2.4

// Its edge reaches into the pages beside it.
bool IsPageOpen() {
  const MapManager* map = MapManager::Instance();
  return !map || map->CurrentContainerManager->GetActivePage() == MapPage::Map;
}

}  // namespace

void MapBeat::OnFrame() {
  if (engine::Backdrop::Waits(Host()) || !IsPageOpen()) return;
  _left -= engine::StepSeconds;
  if (_left > 0) return;
  _left += Length;
  Begins.Raise();
}

}  // namespace game
