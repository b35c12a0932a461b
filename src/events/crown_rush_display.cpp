#include "events/crown_rush_display.h"

#include "events/crown_rush_event_manager.h"
#include "events/general_event_manager.h"
#include "map/level_button.h"
#include "map/map_manager.h"
#include "map/new_map_page.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<CrownRushDisplay> registered{"CrownRushDisplay"};
}

void CrownRushDisplay::Prepare() {
  if (const CrownRushEventManager* event = GeneralEventManager::CrownRush())
    Show(event->Duration());
  else if (Host().ActiveSelf())
    OnFinished();  // the countdown may not have called this yet: it stops while the icon is hidden
}

void CrownRushDisplay::OnFinished() {
  Hide();
  MapManager::Instance()->NewMapContent->CurrentLevelButton().UpdateCrownStage(true);
}

void CrownRushDisplay::OnClick() { OpenDialog("CrownRushInfoDialog"); }

}  // namespace game
