#include <algorithm>

#include "data/database_manager.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "engine/format.h"
#include "store/sales_data.h"
#include "store/tessary_billing_helper.h"

namespace game {
namespace {

struct CurrencySymbol {
  std::string_view Currency, Text;
  bool IsPrefix;
};
constexpr CurrencySymbol currencySymbols[] = {{"usd", "$", true}, {"cad", "$", true},  {"aud", "$", true},
                                              {"gbp", "£", true}, {"eur", "€", false}, {"try", "TL", false}};

std::string SmallText(std::string_view text) { return "<size=78%>" + std::string(text) + "</size>"; }

std::string PriceKey(std::string_view identifier) {
  return std::string(KeyPricePrefix) + engine::LowerCaseAscii(identifier);
}

}  // namespace

void TessaryBillingHelper::RequestPrices() {
  if (auto* store = Instance(); store && !store->_billingIsReady) store->Init();
}

std::string TessaryBillingHelper::CreatePriceText(const BillingProduct& product) {
  if (product.Currency.empty()) return product.Price;
  const auto* symbol =
      std::ranges::find(currencySymbols, engine::LowerCaseAscii(product.Currency), &CurrencySymbol::Currency);
  if (symbol == std::end(currencySymbols))  // the blank belongs at the end
    return product.Price + SmallText(product.Currency) + " ";
  if (symbol->IsPrefix) return SmallText(symbol->Text) + " " + product.Price;
  return product.Price + " " + SmallText(symbol->Text);
}

void TessaryBillingHelper::CachePrices(const std::vector<BillingProduct>& products) {
  Transaction changes(*DatabaseManager::Instance());
  for (const BillingProduct& product : products)
    SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(PriceKey(product.Identifier),
                                                              CreatePriceText(product));
  changes.Commit();
}

std::optional<std::string> TessaryBillingHelper::GetCachedCostText(std::string_view identifier) {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(PriceKey(identifier));
}

std::string TessaryBillingHelper::PriceToShow(std::string_view productId) {
  if (const auto* store = Instance(); store && !store->_products.empty())
    if (const auto listed = store->GetBillingProduct(productId)) return CreatePriceText(*listed);
  if (auto cached = GetCachedCostText(productId)) return *cached;
  const auto defaultPrice = SalesData::DefaultPrices.find(productId);
  return defaultPrice == SalesData::DefaultPrices.end() ? "" : defaultPrice->second;
}

std::optional<BillingProduct> TessaryBillingHelper::GetBillingProduct(std::string_view productId) const {
  if (!_products.empty()) {
    const auto listed = std::ranges::find(_products, productId, &BillingProduct::Identifier);
    return listed == _products.end() ? std::nullopt : std::optional(*listed);
  }
  const std::optional<std::string> defaultPrice = SalesData::DefaultPriceInDollars(productId);
  if (!defaultPrice) return {};
  return BillingProduct{"$", std::string(productId), *defaultPrice};
}

}  // namespace game
