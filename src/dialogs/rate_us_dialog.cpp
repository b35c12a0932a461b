#include "dialogs/rate_us_dialog.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "backend/network_helper.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/application.h"
#include "engine/fields.h"
#include "map/map_manager.h"
#include "shell/addresses.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

const engine::Register<RateUsDialog> registered{"RateUsDialog"};

constexpr int RateLevels[] = {10, 26, 45, 68, 95, 113, 137, 154, 178, 205};

}  // namespace

bool RateUsDialog::ShouldDisplayRateUsForLevel(int level) {
  const SimpleDbPropertyDao& dao = *SimpleDbPropertyDao::Instance();
  return NetworkHelper::IsThereConnection() && !dao.KeyExists(KeyRateUs) && IsInRateLevels(level) &&
         NumberOrZero(dao.FindValueByKey(KeyRateLevel)) < level && CanRate();
}

bool RateUsDialog::CanRate() {
  return !Address("Store").empty() || TessaryNativeTools::Instance()->CanShowNativeReviewPopup();
}

// Whether the game may ask for a rating after this level. Beyond RateLevels, only the second level of each
// episode counts. At the moment, there is only one episode, so none of the later levels counts.
bool RateUsDialog::IsInRateLevels(int level) {
  if (level <= std::end(RateLevels)[-1]) return std::ranges::count(RateLevels, level) > 0;
  return level == MapManager::GetLevelsForEpisode(MapManager::GetMapIdForLevel(level)).first + 1 &&
         TessaryNativeTools::Instance()->CanShowNativeReviewPopup();
}

void RateUsDialog::RateUsDisplayedForLevel(int level) {
  if (IsInRateLevels(level))
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyRateLevel, std::to_string(level));
}

void RateUsDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields.Action("OnRateClick", [this] { OnRateClick(); });
}

void RateUsDialog::OnRateClick() { RateAndClose(true); }

void RateUsDialog::RateAndClose(bool opensStore) {
  if (opensStore) engine::Application::OpenInBrowser(Address("Store"));
  Close();
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyRateUs, "1");
}

void RateUsDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (OnClose) OnClose();
}

}  // namespace game
