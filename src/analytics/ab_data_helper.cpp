#include "analytics/ab_data_helper.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"

namespace game {
namespace {

// Returns the stored number, or `defaultValue` if nothing is stored. If the stored text isn't a number,
// returns 0.
int Read(StoredKey key, int defaultValue = 0) {
  const auto text = SimpleDbPropertyDao::Instance()->FindValueByKey(key);
  return text ? engine::ToNumber<int>(*text).value_or(0) : defaultValue;
}

}  // namespace

int AbDataHelper::GetMoveCountAccordingToAB() { return Read(KeyAbMoveCount); }
bool AbDataHelper::IsFreeEgoABAvailable() { return Read(KeyAbFreeEgo) == 1; }
int AbDataHelper::FreeEgoInterval() { return Read(KeyAbFreeEgoInterval, 20); }
bool AbDataHelper::IsSocialTutorialABAvailable() { return Read(KeyAbSocialTutorial) == 1; }

}  // namespace game
