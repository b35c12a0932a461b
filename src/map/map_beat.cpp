#include "map/map_beat.h"

#include "engine/backdrop.h"
#include "engine/loop.h"
#include "map/container_manager.h"
#include "map/map_manager.h"

namespace game {
namespace {

const engine::Register<MapBeat> registered{"MapBeat"};

constexpr float BeatInterval = 7.2f;  // seconds between two beats; all animations are shorter

// Whether the map's own page is open. While another page is open, nothing may move on the map, because the
// map's edge reaches into the neighbouring pages, which would have to be redrawn, too.
bool IsMapPageOpen() {
  const MapManager* map = MapManager::Instance();
  return !map || map->CurrentContainerManager->GetActivePage() == MapPage::Map;
}

}  // namespace

void MapBeat::OnFrame() {
  if (engine::Backdrop::IsPaused(Host()) || !IsMapPageOpen()) return;
  _secondsUntilBeat -= engine::StepSeconds;
  if (_secondsUntilBeat > 0) return;
  _secondsUntilBeat += BeatInterval;
  OnBeat.Raise();
}

}  // namespace game
