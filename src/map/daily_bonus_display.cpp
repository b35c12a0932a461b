#include "map/daily_bonus_display.h"

#include "data/daily_bonus_helper.h"
#include "dialogs/daily_bonus_dialog.h"
#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<DailyBonusDisplay> registered{"DailyBonusDisplay"};
}

void DailyBonusDisplay::Describe(engine::Fields& fields) {
  MapDisplay::Describe(fields);
  fields.Action("OnClick", [this] { OnClick(); });
}

void DailyBonusDisplay::Prepare() { Host().SetActive(DailyBonusHelper::Instance()->IsDailyBonusAvailable()); }

void DailyBonusDisplay::OnClick() { OpenDialog<DailyBonusDialog>("DailyBonusDialog"); }

}  // namespace game
