#include "map/crown_display.h"

#include <algorithm>
#include <string>

#include "engine/node.h"
#include "engine/sprite.h"
#include "events/crown_rush_event_manager.h"
#include "events/general_event_manager.h"

namespace game {
namespace {
const engine::Register<CrownDisplay> registered{"CrownDisplay"};
}

void CrownDisplay::PrepareCrown(int crownStage) {
  Host().SetActive(crownStage > 0);
  if (crownStage > 0)
    Host().Get<engine::Sprite>()->Picture =
        engine::Picture("ui/level_crowns_" + std::to_string(std::min(crownStage, 3)));
}

int CrownDisplay::GetCrownStage() {
  const CrownRushEventManager* event = GeneralEventManager::CrownRush();
  return event ? event->CrownStage() : 0;
}

int CrownDisplay::GetPreviousCrownStage() {
  const CrownRushEventManager* event = GeneralEventManager::CrownRush();
  return event ? event->PreviousCrownStage() : 0;
}

}  // namespace game
