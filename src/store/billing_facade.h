// The one way to the device's store.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/per_run.h"
#include "engine/signal.h"
#include "store/billing_product.h"

namespace game {

class BillingProxy;

// Knows nothing of coins: it starts the connection, asks for prices, and lets the player pay. The store
// answers by the signals, on the main thread and mostly much later; nothing says that it answers at all.
class BillingFacade {
 public:
  static constexpr const char* Version = "94";
  // For trials and tests: a store that approves everything. Players never meet it.
  static inline engine::PerRun<bool> Simulated{false};
  // Whether anything can be bought at all.
  static bool HasStore();

  // Something that was paid. The store hands it over again at later starts until it was consumed.
  struct Purchase {
    std::string TransactionId, ProductId;
    std::string TransactionInfo;  // the store's record, as JSON
    bool Retry = false;           // handed over again, and no answer to StartPurchase
  };
  enum class ErrorCode { UnknownError, UserCancelled, BillingNotAvailable };
  struct Failure {
    ErrorCode Code = ErrorCode::UnknownError;
    std::string Message, ProductId;
    bool Retry = false;
  };

  BillingFacade();
  ~BillingFacade();

  void InitializeBilling();
  // The rest only after the connection stands.
  void QueryInventory(const std::vector<std::string>& productIds);
  void StartPurchase(const std::string& productId, const std::string& payload);
  // The goods were given: the store can forget about the purchase.
  void ConsumePurchase(const std::string& transactionId);
  // Asks for what was paid and not consumed.
  void RetryPurchases();

  engine::Signal<bool, const std::string&> OnInitializeResult;  // and what went wrong
  engine::Signal<const Purchase&> OnPurchaseSuccess;
  engine::Signal<const Failure&> OnPurchaseFail;
  engine::Signal<bool, const std::vector<BillingProduct>&> OnQueryInventoryResult;
  engine::Signal<const std::string&> OnLog;

 private:
  friend class BillingProxy;
  void InitializeResult(bool result, const std::string& errorMessage);
  BillingProxy& Proxy();

  std::unique_ptr<BillingProxy> _billingProxy;
  bool _isInitializationDone = false, _isInitializationInProgress = false;
};

}  // namespace game
