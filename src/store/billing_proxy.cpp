#include "store/billing_proxy.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/guard.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Returns one field of a message. Throws if the message has too few fields, so that it is ignored as a whole.
const std::optional<std::string>& At(const StringHelper::Fields& fields, size_t index) {
  return fields.at(index);
}
std::string TextAt(const StringHelper::Fields& fields, size_t index) {
  return At(fields, index).value_or("");
}

BillingFacade::ErrorCode ToErrorCodeFromString(const std::string& text) {
  using enum BillingFacade::ErrorCode;
  const int code = engine::ToNumber<int>(text).value_or(0);
  return code == 1 ? UserCancelled : code == 2 ? BillingNotAvailable : UnknownError;
}

}  // namespace

struct BillingProxy::Receiver {
  std::string_view Name;
  void (BillingProxy::*Handle)(const Fields&);
};

const BillingProxy::Receiver BillingProxy::receivers[] = {
    {"NativeCallLog", &BillingProxy::NativeCallLog},
    {"NativeCallInitializeResult", &BillingProxy::NativeCallInitializeResult},
    {"NativeCallPurchaseSuccess", &BillingProxy::NativeCallPurchaseSuccess},
    {"NativeCallPurchaseFail", &BillingProxy::NativeCallPurchaseFail},
    {"NativeCallQueryInventoryResult", &BillingProxy::NativeCallQueryInventoryResult},
};

void BillingProxy::Deliver(std::string_view name, std::string_view receiver, std::string_view message) {
  BillingProxy* proxy = Instance();
  const auto* known = std::ranges::find(receivers, receiver, &Receiver::Name);
  if (!proxy || name != Name || known == std::end(receivers)) return;
  engine::RunGuarded(
      receiver, [&] { (proxy->*known->Handle)(StringHelper::ToObjectsFromStringRepresentation(message)); });
}

void BillingProxy::NativeCallLog(const Fields& fields) { _facade.OnLog(TextAt(fields, 0)); }

void BillingProxy::NativeCallInitializeResult(const Fields& fields) {
  _facade.InitializeResult(StringHelper::IsTrue(At(fields, 0)), TextAt(fields, 1));
}

// Reports a paid purchase to the game. Leaves out fields 2 (payload) and 4 (signature), which only the store
// needs. Logs only the product, because the proof of payment must not appear in the log.
void BillingProxy::NativeCallPurchaseSuccess(const Fields& fields) {
  LogManager::Debug(LogTags::TessaryBillingHelper, "NativeCallPurchaseSuccess : {0}", TextAt(fields, 1));
  _facade.OnPurchaseSuccess(
      {TextAt(fields, 0), TextAt(fields, 1), TextAt(fields, 3), StringHelper::IsTrue(At(fields, 5))});
}

void BillingProxy::NativeCallPurchaseFail(const Fields& fields) {
  _facade.OnPurchaseFail({ToErrorCodeFromString(TextAt(fields, 0)), TextAt(fields, 1), TextAt(fields, 2),
                          StringHelper::IsTrue(At(fields, 3))});
}

// Reads the products and their prices. The first field is the result. Each product follows as four fields:
// the letter "p", currency, id and price.
void BillingProxy::NativeCallQueryInventoryResult(const Fields& fields) {
  constexpr size_t fieldsPerProduct = 4;
  std::vector<BillingProduct> products;
  for (size_t i = 1; i + fieldsPerProduct <= fields.size(); i += fieldsPerProduct) {
    if (fields[i] != "p") {
      LogManager::Error(LogTags::TessaryBillingHelper, "Can not parse result!");
      return _facade.OnQueryInventoryResult(false, {});
    }
    products.push_back({TextAt(fields, i + 1), TextAt(fields, i + 2), TextAt(fields, i + 3)});
  }
  _facade.OnQueryInventoryResult(StringHelper::IsTrue(At(fields, 0)), products);
}

// --- The device's app store ---

void AndroidBillingProxy::InitializeBilling() {
  constexpr const char *factory = "net.lumoplay.billing.BillingProxyFactory", *market = "Google";
  _nativeProxy = *LibraryFactory ? (*LibraryFactory)(factory, "getBillingProxy", Name) : nullptr;
  if (_nativeProxy) return Call("initializeBilling", {Key("Store"), market});
  Deliver(Name, "NativeCallInitializeResult",
          StringHelper::ToStringRepresentation({"False", "This device has no store."}));
}

// If the library fails, the game waits for a response until the timeout.
void AndroidBillingProxy::Call(std::string_view method, const std::vector<std::string>& arguments) {
  if (_nativeProxy) engine::RunGuarded("Store", [&] { _nativeProxy->Call(method, arguments); });
}

void AndroidBillingProxy::QueryInventory(const std::vector<std::string>& productIds) {
  Call("queryInventory", {StringHelper::ToStringRepresentation({productIds.begin(), productIds.end()})});
}

void AndroidBillingProxy::StartPurchase(const std::string& productId, const std::string& payload) {
  Call("startPurchase", {StringHelper::ToStringRepresentation({productId, payload})});
}

void AndroidBillingProxy::ConsumePurchase(const std::string& transactionId) {
  Call("consumePurchase", {transactionId});
}

void AndroidBillingProxy::RetryPurchases() { Call("retryPurchases", {}); }

}  // namespace game
