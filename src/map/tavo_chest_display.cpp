#include "map/tavo_chest_display.h"

#include "data/chest_helper.h"
#include "dialogs/level_title.h"
#include "engine/fields.h"
#include "engine/label.h"

namespace game {
namespace {
const engine::Register<TavoChestDisplay> registered{"TavoChestDisplay"};
}

void TavoChestDisplay::Describe(engine::Fields& fields) {
  MapChestDisplay::Describe(fields);
  fields("Level", Level);
}

void TavoChestDisplay::UpdateDisplay() {
  ChestHelper& chests = *ChestHelper::Instance();
  Level->SetText(LevelTitle(chests.GetNextTavoChestLevel()));
  ChangeLook(chests.UserHasTavoChest() ? MapChestState::Open : MapChestState::Collect);
}

}  // namespace game
