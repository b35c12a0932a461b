// Loads the catalogue from the game server.
#include <algorithm>

#include "backend/backend_caller.h"
#include "backend/remote_config_checker.h"
#include "data/booster_catalogue.h"
#include "engine/files.h"
#include "shell/log_manager.h"
#include "store/sales_data.h"
#include "store/tessary_billing_helper.h"
#include "wire/codec.h"

namespace game {
namespace {

// The server's names for the offers that it can change, except boosters.
const struct Offer {
  std::string_view Name;
  Package& Value;
} offers[] = {
    {"EgoPackage", *SalesData::Ego},
    {"Ego1", (*SalesData::EgoSteps)[0]},
    {"Ego2", (*SalesData::EgoSteps)[1]},
    {"Ego3", (*SalesData::EgoSteps)[2]},
    {"Ego4", (*SalesData::EgoSteps)[3]},
    {"Ego5", (*SalesData::EgoSteps)[4]},
    {"Life", *SalesData::Life},
    {"Others", *SalesData::OthersPackage},
    {"SocialHelp", *SalesData::SocialHelp},
    {"TeamCreate", *SalesData::TeamCreate},
    {"TeamPrize", *SalesData::TeamPrize},
};

// Returns the package to change, or null if the game doesn't know the name.
Package* PackageToChange(std::string_view name) {
  if (const BoosterKind* booster = FindBoosterByPriceName(name))
    return &(*SalesData::ChangedBoosterPackages)[booster->Type];
  const auto* offer = std::ranges::find(offers, name, &Offer::Name);
  return offer == std::end(offers) ? nullptr : &offer->Value;
}

// Whether the server has to send an item count for this offer. For all other offers, such as extra moves,
// only the price matters, and the count may be missing.
bool NeedsItemCount(std::string_view name) { return name == "Others" || FindBoosterByPriceName(name); }

void StartBilling() {
  if (auto* billing = TessaryBillingHelper::Instance()) billing->Init();
}

engine::Files::Path LocalFilePath() { return engine::Files::Current().DataFolder() / "sales.dat"; }

}  // namespace

// Applies the server's catalogue. Ignores rows with a negative price, and packages without any items.
void SalesData::InitFromRemote(const wire::RemoteSaleData& data) {
  for (const wire::RemotePurchase& row : data.purchases) {
    const std::string name = row.Name.value_or("");
    const int price = row.Amount;
    if (price < 0 || (row.Count < 1 && NeedsItemCount(name))) continue;
    if (Package* package = PackageToChange(name)) *package = {price, row.Count};
  }
  std::vector<CoinData> packs;
  for (const wire::RemoteCoins& row : data.coins)
    if (row.Package && row.Amount >= 0 && row.LifeTime >= 0)
      packs.push_back({*row.Package, row.Amount, row.LifeTime, row.No});
  std::ranges::stable_sort(packs, {}, &CoinData::No);
  Coins = std::move(packs);
  Version = data.version;
  LogManager::Debug(LogTags::SalesData, "SalesData refreshing done, version:{0}", data.version);
}

void SalesData::ReadSalesData() {
  const auto file = engine::Files::Current().Read(LocalFilePath());
  if (!file) return LogManager::Debug(LogTags::SalesData, "No persistent sales data found!");
  try {
    if (const auto data = wire::ReadWithLength<wire::RemoteSaleData>(*file)) InitFromRemote(*data);
  } catch (const wire::Error& error) {
    LogManager::Error(LogTags::SalesData, "Can not read sales data from file system: {0}", error.what());
  }
}

void SalesData::SaveSalesData(const wire::RemoteSaleData& data) {
  engine::Files::Current().Write(LocalFilePath(), wire::WriteWithLength(data));
}

void SalesData::RefreshFromBackend() {
  if (!BackendCaller::HasServer()) return StartBilling();
  RemoteConfigChecker::FetchData<wire::RemoteSaleData>("sales", Version, [](const auto& newer) {
    if (newer) {
      InitFromRemote(*newer);
      SaveSalesData(*newer);
    }
    StartBilling();
  });
}

}  // namespace game
