#include "backend/inventory_record.h"

#include <algorithm>
#include <limits>

#include "data/fast_properties_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/reward.h"
#include "data/simple_db_property_dao.h"

namespace game {
using Record = wire::InventoryMetaData;
namespace {

std::string AsText(const Record& balances) {
  Rewards all{{InventoryItemType::UserType, balances.userType}};
  for (const SentBalance& balance : SentBalances()) all.push_back({balance.Type, balances.*balance.Amount});
  return game::AsText(all);
}

Record FromText(const std::string& text) {
  Record balances;
  for (const Reward& known : ReadRewards(text)) {
    const auto balance = std::ranges::find(SentBalances(), known.Type, &SentBalance::Type);
    if (balance != SentBalances().end()) balances.*balance->Amount = known.Amount;
    if (known.Type == InventoryItemType::UserType) balances.userType = known.Amount;
  }
  return balances;
}

std::string Stored() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyAgreedBalances).value_or("");
}

void Store(const std::string& balances) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAgreedBalances, balances);
}

}  // namespace

Record CreateInventoryMetaData() {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  Record record;
  record.lifeTime = lives.GetSyncTime();  // first: it adds the lives that have come back
  for (const SentBalance& balance : SentBalances())
    record.*balance.Amount = inventory.GetItemAmount(balance.Type);
  record.userType = inventory.GetItemAmount(InventoryItemType::UserType);
  if (inventory.IsSynced(InventoryItemType::UnlimitedLife)) return record;
  const int secondsLeft = lives.OwnedUnlimitedLifeTime();
  record.unlimitedLife = secondsLeft > 0 ? secondsLeft : -1;
  return record;
}

bool IsSame(const Record& a, const Record& b) {
  return a.userType == b.userType && std::ranges::all_of(SentBalances(), [&](auto& balance) {
           return a.*balance.Amount == b.*balance.Amount;
         });
}

Record Difference(const Record& now, const Record& before) {
  Record difference;
  for (const SentBalance& balance : SentBalances())
    difference.*balance.Amount = now.*balance.Amount - before.*balance.Amount;
  return difference;
}

void MergeInto(Record& inventory, const Record& delta) {
  for (const SentBalance& balance : SentBalances()) {
    int32_t& amount = inventory.*balance.Amount;
    const int64_t most = balance.Type == InventoryItemType::Life ? InventoryHelper::Instance()->MostLives
                                                                 : std::numeric_limits<int32_t>::max();
    amount = int32_t(std::clamp<int64_t>(int64_t{amount} + delta.*balance.Amount, 0, most));
  }
}

std::optional<Record> AgreedBalances() {
  const std::string stored = Stored();
  const size_t mark = stored.find('|');
  if (mark == 0 || stored.empty()) return {};
  Record agreed = FromText(stored.substr(0, mark));
  if (mark == stored.npos || !FastPropertiesHelper::Instance()->IsAnswerOpen()) return agreed;
  const Record sent = FromText(stored.substr(mark + 1));
  for (const SentBalance& balance : SentBalances())
    agreed.*balance.Amount = std::min(agreed.*balance.Amount, sent.*balance.Amount);
  return agreed;
}

void KeepAgreedBalances(const Record& balances) { Store(AsText(balances)); }

void KeepSentBalances(const Record& balances) {
  const std::string stored = Stored();
  Store(stored.substr(0, stored.find('|')) + "|" + AsText(balances));
}

}  // namespace game
