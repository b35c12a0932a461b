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

constexpr int SecondsPerHour = 3600, UnlimitedLifeToleranceSeconds = 60;

std::string AsText(const Record& balances) {
  Rewards all{{InventoryItemType::UserType, balances.userType}};
  for (const BalanceField& balance : BalanceFields()) all.push_back({balance.Type, balances.*balance.Amount});
  return game::AsText(all);
}

Record ParseBalances(const std::string& text) {
  Record balances;
  for (const Reward& stored : ParseStoredRewards(text)) {
    const auto balance = std::ranges::find(BalanceFields(), stored.Type, &BalanceField::Type);
    if (balance != BalanceFields().end()) balances.*balance->Amount = stored.Amount;
    if (stored.Type == InventoryItemType::UserType) balances.userType = stored.Amount;
  }
  return balances;
}

void Add(Record& balances, const Record& more) {
  const auto add = [](int32_t& amount, int64_t change) {
    amount = int32_t(std::clamp<int64_t>(amount + change, 0, std::numeric_limits<int32_t>::max()));
  };
  for (const auto& [type, amount] : BalanceFields()) add(balances.*amount, more.*amount);
  add(balances.unlimitedLife, more.unlimitedLife);
}

void RaiseNegativeAmounts(Record& balances) { Add(balances, {}); }

std::string StoredText() {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(KeyConfirmedBalances).value_or("");
}

void Store(const std::string& balances) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyConfirmedBalances, balances);
}

// Format of the stored string. A: the balances on which the server and this device last agreed. S: balances
// that this device has sent since then.
//   A    nothing is pending
//   A|S  S is pending; if only the response was lost, the server has S
//   A?S  another device has changed the account, and it is unknown whether the server had received S by then
// A is missing until the server and this device have agreed for the first time.
constexpr char PendingMark = '|', UnknownMark = '?';

struct StoredBalances {
  std::optional<Record> Confirmed, Sent;
  char Mark = 0;
  bool MayHaveArrived() const {
    return Mark == UnknownMark ||
           (Mark == PendingMark && FastPropertiesHelper::Instance()->IsResponsePending());
  }
};

StoredBalances ReadStored() {
  const std::string text = StoredText();
  const size_t mark = text.find_first_of({PendingMark, UnknownMark});
  StoredBalances stored;
  if (mark != 0 && !text.empty()) stored.Confirmed = ParseBalances(text.substr(0, mark));
  if (mark == text.npos) return stored;
  stored.Sent = ParseBalances(text.substr(mark + 1));
  stored.Mark = text[mark];
  return stored;
}

// Returns the smaller amount of each balance, and the flags that both records have.
Record MinBalances(Record a, const Record& b) {
  for (const BalanceField& balance : BalanceFields())
    a.*balance.Amount = std::min(a.*balance.Amount, b.*balance.Amount);
  a.userType &= b.userType;
  return a;
}

// Returns how much each balance has grown. Negative amounts mean that more was spent than gained.
Record GainedSince(const Record& confirmed, const Record& local) {
  Record gained;
  for (const auto& [type, amount] : BalanceFields()) gained.*amount = local.*amount - confirmed.*amount;
  gained.unlimitedLife = std::max(0, local.unlimitedLife - confirmed.unlimitedLife);
  return gained;
}

}  // namespace

Record LocalBalances() {
  const InventoryHelper& inventory = *InventoryHelper::Instance();
  LifeStatusHelper& lives = *LifeStatusHelper::Instance();
  Record record;
  record.lifeTime = lives.GetSyncTime();  // has to come first, as it adds regained lives
  for (const BalanceField& balance : BalanceFields())
    record.*balance.Amount = inventory.GetItemAmount(balance.Type);
  record.userType = inventory.GetItemAmount(InventoryItemType::UserType);
  record.unlimitedLife = lives.OwnedUnlimitedLifeTime();
  return record;
}

Record CreateInventoryMetaData() {
  constexpr int unchanged = 0, expired = -1;  // values with a special meaning for the server
  Record record = LocalBalances();
  record.UnknownFields = InventoryHelper::Instance()->UnknownBalances();
  if (InventoryHelper::Instance()->IsSynced(InventoryItemType::UnlimitedLife))
    record.unlimitedLife = unchanged;
  else if (record.unlimitedLife == 0)
    record.unlimitedLife = expired;
  return record;
}

bool IsSame(const Record& a, const Record& b) {
  return a.userType == b.userType && std::ranges::all_of(BalanceFields(), [&](auto& balance) {
           return a.*balance.Amount == b.*balance.Amount;
         });
}

// If the player has already used some of the goods, amounts become negative. MergeBalances needs that to
// calculate how much was gained since then. Only the time of unlimited lives stops at 0, as it runs down.
Record SubtractPurchases(Record balances, const Rewards& goods) {
  if (!goods.empty()) balances.userType &= ~engine::Index(UserType::USER_TYPE_PAID);
  for (const auto& [type, amount] : goods) {
    if (type == InventoryItemType::UnlimitedLife)
      balances.unlimitedLife = std::max(0, balances.unlimitedLife - amount * SecondsPerHour);
    for (const BalanceField& balance : BalanceFields())
      if (balance.Type == type) balances.*balance.Amount -= amount;
  }
  return balances;
}

// Applies everything gained and spent on this device to the server's balances. The remaining time of
// unlimited lives runs down on the server, too. So time gained on this device is added, but elapsed time
// isn't subtracted. If this device's remaining time exceeds the result by more than a minute, uses this
// device's time.
MergedBalances MergeBalances(const wire::SyncFullResponseMessage& server, const Record& local,
                             const std::optional<Record>& stored) {
  Record balances = *server.inventory;
  RaiseNegativeAmounts(balances);
  const Record confirmed = stored.value_or(MinBalances(local, balances));
  const Record gained = GainedSince(confirmed, local);
  if (server.deltaInventory) Add(balances, *server.deltaInventory);
  Add(balances, gained);
  balances.userType |= local.userType & ~confirmed.userType;
  const bool isLonger = local.unlimitedLife - UnlimitedLifeToleranceSeconds > balances.unlimitedLife;
  if (isLonger) balances.unlimitedLife = local.unlimitedLife;
  const bool shouldBeSent =
      server.deltaInventory || gained.unlimitedLife > 0 || isLonger || !IsSame(local, confirmed);
  return {balances, shouldBeSent};
}

std::optional<Record> ConfirmedBalances(const Record& server) {
  const StoredBalances stored = ReadStored();
  if (!stored.Confirmed || !stored.MayHaveArrived() || IsSame(*stored.Confirmed, server))
    return stored.Confirmed;
  return MinBalances(*stored.Confirmed, *stored.Sent);
}

bool MatchesSentBalances(const Record& server) {
  const StoredBalances stored = ReadStored();
  return stored.Sent && IsSame(*stored.Sent, server);
}

void StoreConfirmedBalances(const Record& balances) { Store(AsText(balances)); }

void StoreSentBalances(const Record& balances) {
  const StoredBalances stored = ReadStored();
  if (stored.Mark == UnknownMark) return;
  Store((stored.Confirmed ? AsText(*stored.Confirmed) : "") + PendingMark +
        AsText(stored.MayHaveArrived() ? MinBalances(balances, *stored.Sent) : balances));
}

void ConfirmSentBalances() {
  const StoredBalances stored = ReadStored();
  if (stored.Confirmed && stored.MayHaveArrived())
    StoreConfirmedBalances(MinBalances(*stored.Confirmed, *stored.Sent));
}

void InvalidateSentBalances(bool mayBeRepeated) {
  std::string text = StoredText();
  const size_t mark = text.find(PendingMark);
  if (mark == text.npos) return;
  const bool mayHaveArrived = mayBeRepeated || FastPropertiesHelper::Instance()->IsResponsePending();
  if (mayHaveArrived)
    text[mark] = UnknownMark;
  else
    text.resize(mark);  // removes the mark and the sent balances
  Store(text);
}

}  // namespace game
