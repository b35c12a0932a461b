#include "data/once_data_helper.h"

#include "data/simple_db_property_dao.h"

namespace game {

bool OnceDataHelper::IsPermanentCompleted(std::string_view key) const {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(key) == "1";
}

void OnceDataHelper::PermanentCompleteKey(std::string_view key) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(key, "1");
}

}  // namespace game
