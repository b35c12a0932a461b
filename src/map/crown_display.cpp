#include "map/crown_display.h"

#include <string>

#include "engine/node.h"
#include "engine/sprite.h"
#include "events/crown_rush_event_manager.h"

namespace game {
namespace {
const engine::Register<CrownDisplay> registered{"CrownDisplay"};
}

void CrownDisplay::PrepareCrown(int crownStage) {
  Host().SetActive(crownStage > 0);
  if (crownStage > 0)
    Host().Get<engine::Sprite>()->Picture = engine::Picture("ui/level_crowns_" + std::to_string(crownStage));
}

int CrownDisplay::GetCrownStage() { return CrownRushEventManager::CrownStage(); }
int CrownDisplay::GetPreviousCrownStage() { return CrownRushEventManager::PreviousCrownStage(); }

}  // namespace game
