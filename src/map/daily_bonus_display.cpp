#include "map/daily_bonus_display.h"

#include <utility>

#include "data/daily_bonus_helper.h"
#include "dialogs/daily_bonus_dialog.h"
#include "dialogs/dialog_manager.h"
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

void DailyBonusDisplay::SetClickOnceCallback(std::function<void()> click, std::function<void()> close) {
  _clickOnceCallback = std::move(click);
  _closeDialogCallback = std::move(close);
}

void DailyBonusDisplay::OnClick() {
  auto* dialog = DialogManager::Instance()->ShowDialog<DailyBonusDialog>("DailyBonusDialog");
  if (const auto click = std::exchange(_clickOnceCallback, nullptr)) click();
  if (dialog) dialog->SetOnDialogClosedCallback(std::exchange(_closeDialogCallback, nullptr));
}

}  // namespace game
