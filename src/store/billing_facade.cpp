#include "store/billing_facade.h"

#include <utility>

#include "store/billing_proxy.h"

namespace game {

BillingFacade::BillingFacade() = default;
BillingFacade::~BillingFacade() = default;

bool BillingFacade::HasStore() { return Simulated || *AndroidBillingProxy::LibraryFactory; }

// Returns the connection to the real or simulated app store. It is created on the first call rather than in
// the constructor, because `Simulated` may change after the constructor has run.
BillingProxy& BillingFacade::Proxy() {
  if (_billingProxy) return *_billingProxy;
  if (Simulated)
    _billingProxy = std::make_unique<EditorBillingProxy>(*this);
  else
    _billingProxy = std::make_unique<AndroidBillingProxy>(*this);
  return *_billingProxy;
}

void BillingFacade::InitializeBilling() {
  if (_isInitializationDone) return OnInitializeResult(true, "Already Done.");
  if (_isInitializationInProgress) {
    // Gives up the pending attempt, so that the next call can start a new one. If the store still responds,
    // its response is handled as usual.
    _isInitializationInProgress = false;
    return OnInitializeResult(false, "Already waiting for another initialization.");
  }
  OnLog(std::string("Initialization started. Version:") + Version);
  _isInitializationInProgress = true;
  Proxy().InitializeBilling();
}

void BillingFacade::InitializeResult(bool result, const std::string& errorMessage) {
  _isInitializationInProgress = false;
  _isInitializationDone |= result;
  OnInitializeResult(result, errorMessage);
}

void BillingFacade::QueryInventory(const std::vector<std::string>& productIds) {
  Proxy().QueryInventory(productIds);
}
void BillingFacade::StartPurchase(const std::string& productId, const std::string& payload) {
  Proxy().StartPurchase(productId, payload);
}
void BillingFacade::ConsumePurchase(const std::string& transactionId) {
  Proxy().ConsumePurchase(transactionId);
}
void BillingFacade::RetryPurchases() { Proxy().RetryPurchases(); }

}  // namespace game
