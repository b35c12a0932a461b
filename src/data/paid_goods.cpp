#include "data/paid_goods.h"

#include <sstream>

#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/simple_sync_properties_dao.h"

namespace game {

// Behind what waits already.
void PaidGoods::Note(const Rewards& goods) {
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  std::string note = values.Send(KeyPaidGoods).Value.value_or("");
  for (const auto& [type, amount] : goods)
    note += std::to_string(engine::Index(type)) + ":" + std::to_string(amount) + ":";
  values.UpdateOrCreateValueByKey(KeyPaidGoods, note, false);
}

void PaidGoods::Confirm(const std::optional<std::string>& sent) {
  if (!sent) return;
  SimpleSyncPropertiesDAO& values = *SimpleSyncPropertiesDAO::Instance();
  const std::string note = values.Send(KeyPaidGoods).Value.value_or("");
  if (!note.starts_with(*sent)) return;
  const std::string rest = note.substr(sent->size());
  values.UpdateOrCreateValueByKey(KeyPaidGoods, rest, rest.empty());
}

Rewards PaidGoods::Read(const std::optional<std::string>& note) {
  Rewards goods;
  std::istringstream numbers(note.value_or(""));
  char colon;
  for (int type, amount; numbers >> type >> colon >> amount >> colon;)
    goods.push_back({InventoryItemType(type), amount});
  return goods;
}

}  // namespace game
