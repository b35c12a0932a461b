#include "backend/inventory_record.h"

#include <algorithm>
#include <limits>

#include "data/inventory_helper.h"
#include "data/life_status_helper.h"

namespace game {
namespace {

using Record = wire::InventoryMetaData;

struct Balance {
  int32_t Record::* Amount;
  InventoryItemType Type;
};
constexpr Balance balances[] = {{&Record::anvil, InventoryItemType::Anvil},
                                {&Record::bomb, InventoryItemType::Bomb},
                                {&Record::boxingGlove, InventoryItemType::BoxingGlove},
                                {&Record::coins, InventoryItemType::Coins},
                                {&Record::discoBall, InventoryItemType::DiscoBall},
                                {&Record::shuffle, InventoryItemType::Dice},
                                {&Record::extra5Moves, InventoryItemType::Extra5Moves},
                                {&Record::hammer, InventoryItemType::Hammer},
                                {&Record::rocket, InventoryItemType::Rocket},
                                {&Record::stars, InventoryItemType::Stars},
                                {&Record::life, InventoryItemType::Life}};

}  // namespace

Record CreateInventoryMetaData() {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  Record record;
  record.lifeTime = lives.GetSyncTime();  // first: it adds the lives that have come back
  for (const Balance& balance : balances) record.*balance.Amount = inventory.GetItemAmount(balance.Type);
  record.userType = inventory.GetItemAmount(InventoryItemType::UserType);
  if (inventory.IsSynced(InventoryItemType::UnlimitedLife)) return record;
  const int secondsLeft = lives.GetUnlimitedLifeTime();
  record.unlimitedLife = secondsLeft > 0 ? secondsLeft : -1;
  return record;
}

bool IsSame(const Record& a, const Record& b) {
  return a.userType == b.userType &&
         std::all_of(std::begin(balances), std::end(balances),
                     [&](auto& balance) { return a.*balance.Amount == b.*balance.Amount; });
}

Record Difference(const Record& now, const Record& before) {
  Record difference;
  for (const Balance& balance : balances)
    difference.*balance.Amount = now.*balance.Amount - before.*balance.Amount;
  return difference;
}

void MergeInto(Record& inventory, const Record& delta) {
  for (const Balance& balance : balances) {
    int32_t& amount = inventory.*balance.Amount;
    const int64_t most = balance.Type == InventoryItemType::Life
                             ? InventoryHelper::Instance()->MaxDeltaInventorySyncTime
                             : std::numeric_limits<int32_t>::max();
    amount = int32_t(std::clamp<int64_t>(int64_t{amount} + delta.*balance.Amount, 0, most));
  }
}

}  // namespace game
