#include "backend/inventory_record.h"

#include <algorithm>
#include <limits>

#include "data/fast_properties_helper.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/simple_db_property_dao.h"

namespace game {
using Record = wire::InventoryMetaData;
namespace {

constexpr int secondsOfHour = 3600, secondsOnTheWay = 60;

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

void Add(Record& balances, const Record& more) {
  const auto add = [](int32_t& amount, int64_t change) {
    amount = int32_t(std::clamp<int64_t>(amount + change, 0, std::numeric_limits<int32_t>::max()));
  };
  for (const auto& [type, amount] : SentBalances()) add(balances.*amount, more.*amount);
  add(balances.unlimitedLife, more.unlimitedLife);
}

std::string Stored() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyAgreedBalances).value_or("");
}

void Store(const std::string& balances) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyAgreedBalances, balances);
}

// Format of the stored text, for agreed balances A and balances S that were sent since:
//   A    nothing is pending
//   A|S  S is pending; if only the response was lost, the server has S
//   A?S  another device has changed the account, and it is unknown whether the server had received S by then
// A is missing until the server and this device have agreed for the first time.
constexpr char underWay = '|', unanswered = '?';

struct Known {
  std::optional<Record> Agreed, Sent;
  char Mark = 0;
  bool MayHaveArrived() const {
    return Mark == unanswered || (Mark == underWay && FastPropertiesHelper::Instance()->IsAnswerOpen());
  }
};

Known Read() {
  const std::string stored = Stored();
  const size_t mark = stored.find_first_of({underWay, unanswered});
  Known known;
  if (mark != 0 && !stored.empty()) known.Agreed = FromText(stored.substr(0, mark));
  if (mark == stored.npos) return known;
  known.Sent = FromText(stored.substr(mark + 1));
  known.Mark = stored[mark];
  return known;
}

// Returns the smaller amount of each balance, and the flags that both records have.
Record Smaller(Record a, const Record& b) {
  for (const SentBalance& balance : SentBalances())
    a.*balance.Amount = std::min(a.*balance.Amount, b.*balance.Amount);
  a.userType &= b.userType;
  return a;
}

}  // namespace

Record BalancesHere() {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  Record record;
  record.lifeTime = lives.GetSyncTime();  // has to come first, as it adds regained lives
  for (const SentBalance& balance : SentBalances())
    record.*balance.Amount = inventory.GetItemAmount(balance.Type);
  record.userType = inventory.GetItemAmount(InventoryItemType::UserType);
  record.unlimitedLife = lives.OwnedUnlimitedLifeTime();
  return record;
}

Record CreateInventoryMetaData() {
  Record record = BalancesHere();
  record.UnknownFields = InventoryHelper::Instance()->UnknownBalances();
  if (InventoryHelper::Instance()->IsSynced(InventoryItemType::UnlimitedLife))
    record.unlimitedLife = 0;
  else if (record.unlimitedLife == 0)
    record.unlimitedLife = -1;
  return record;
}

bool IsSame(const Record& a, const Record& b) {
  return a.userType == b.userType && std::ranges::all_of(SentBalances(), [&](auto& balance) {
           return a.*balance.Amount == b.*balance.Amount;
         });
}

Record WithoutPaid(Record balances, const Rewards& goods) {
  if (!goods.empty()) balances.userType &= ~engine::Index(UserType::USER_TYPE_PAID);
  for (const auto& [type, amount] : goods) {
    if (type == InventoryItemType::UnlimitedLife)
      balances.unlimitedLife = std::max(0, balances.unlimitedLife - amount * secondsOfHour);
    for (const SentBalance& balance : SentBalances())
      if (balance.Type == type) balances.*balance.Amount -= amount;
  }
  return balances;
}

// Unlimited lives run out on the server, too, so time that has passed on this device isn't subtracted again.
// If this device has more time left than the sum, its time is used.
AddedUp AddUp(const wire::SyncFullResponseMessage& server, const Record& here,
              const std::optional<Record>& known) {
  Record balances = *server.inventory, gained;
  Add(balances, {});  // no amount is below 0
  const Record agreed = known.value_or(Smaller(here, balances));
  for (const auto& [type, amount] : SentBalances()) gained.*amount = here.*amount - agreed.*amount;
  gained.unlimitedLife = std::max(0, here.unlimitedLife - agreed.unlimitedLife);
  if (server.deltaInventory) Add(balances, *server.deltaInventory);
  Add(balances, gained);
  balances.userType |= here.userType & ~agreed.userType;
  const bool isLonger = here.unlimitedLife > balances.unlimitedLife + secondsOnTheWay;
  if (isLonger) balances.unlimitedLife = here.unlimitedLife;
  return {balances, server.deltaInventory || gained.unlimitedLife > 0 || isLonger || !IsSame(here, agreed)};
}

std::optional<Record> AgreedBalances(const Record& server) {
  const Known known = Read();
  if (!known.Agreed || !known.MayHaveArrived() || IsSame(*known.Agreed, server)) return known.Agreed;
  return Smaller(*known.Agreed, *known.Sent);
}

bool IsLastSent(const Record& server) {
  const Known known = Read();
  return known.Sent && IsSame(*known.Sent, server);
}

void KeepAgreedBalances(const Record& balances) { Store(AsText(balances)); }

void KeepSentBalances(const Record& balances) {
  const Known known = Read();
  if (known.Mark == unanswered) return;
  Store((known.Agreed ? AsText(*known.Agreed) : "") + underWay +
        AsText(known.MayHaveArrived() ? Smaller(balances, *known.Sent) : balances));
}

void SentBalancesArrived() {
  const Known known = Read();
  if (known.Agreed && known.MayHaveArrived()) KeepAgreedBalances(Smaller(*known.Agreed, *known.Sent));
}

void CloseSentBalances(bool mayBeRepeated) {
  std::string stored = Stored();
  const size_t mark = stored.find(underWay);
  if (mark == stored.npos) return;
  if (mayBeRepeated || FastPropertiesHelper::Instance()->IsAnswerOpen())
    stored[mark] = unanswered;
  else
    stored.resize(mark);
  Store(stored);
}

}  // namespace game
