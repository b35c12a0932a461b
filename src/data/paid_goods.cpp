#include "data/paid_goods.h"

#include <string>

#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/simple_sync_properties_dao.h"
#include "engine/format.h"

namespace game {

// Behind what waits already.
void PaidGoods::Note(const Rewards& goods) {
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  const std::string note = values.Send(KeyPaidGoods).Value.value_or("");
  values.UpdateOrCreateValueByKey(KeyPaidGoods, note + AsText(goods), false);
}

void PaidGoods::Confirm(const std::optional<std::string>& sent) {
  if (!sent) return;
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  const std::string note = values.Send(KeyPaidGoods).Value.value_or("");
  if (!note.starts_with(*sent)) return;
  const std::string rest = note.substr(sent->size());
  values.UpdateOrCreateValueByKey(KeyPaidGoods, rest, rest.empty());
}

// Counted, as a value that stands there already isn't written: a full disk would stay unnoticed.
void PaidGoods::Order() {
  SimpleDbPropertyDao& values = *SimpleDbPropertyDao::Instance();
  const int before = engine::ToNumber<int>(values.FindValueByKey(KeyHasOrdered).value_or("")).value_or(0);
  values.UpdateOrCreateValueByKey(KeyHasOrdered, std::to_string(before + 1));
}

void PaidGoods::NoteLate(const Rewards& goods) {
  if (!SimpleDbPropertyDao::Instance()->KeyExists(KeyHasOrdered))
    Late->insert(Late->end(), goods.begin(), goods.end());
}

void PaidGoods::Forget() {
  SimpleSyncPropertiesDAO::Instance()->DeleteByKey(KeyPaidGoods);
  Late->clear();
}

}  // namespace game
