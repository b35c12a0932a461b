#include "analytics/ab_data_helper.h"

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/format.h"

namespace game {
namespace {

int Read(StoredKey key, int otherwise) {
  const auto text = SimpleDbPropertyDao::Instance()->FindValueByKey(key);
  return text ? engine::ToNumber<int>(*text).value_or(otherwise) : otherwise;
}

}  // namespace

int AbDataHelper::GetMoveCountAccordingToAB() { return Read(KeyAbMoveCount, 0); }
bool AbDataHelper::IsFreeEgoABAvailable() { return Read(KeyAbFreeEgo, 0) == 1; }
int AbDataHelper::FreeEgoInterval() { return Read(KeyAbFreeEgoInterval, 20); }
bool AbDataHelper::IsSocialTutorialABAvailable() { return Read(KeyAbSocialTutorial, 0) == 1; }

}  // namespace game
