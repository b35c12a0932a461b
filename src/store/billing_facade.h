// Connection to the device's app store.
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

// Connects to the app store, requests prices and starts payments, but doesn't handle the bought goods. The
// store responds through the signals, on the main thread and usually much later. It may never respond.
class BillingFacade {
 public:
  static constexpr const char* Version = "94";
  // Whether to use a simulated app store that approves every purchase. Set only for testing (see
  // SimulatedPlatform), never for players.
  static inline engine::PerRun<bool> Simulated{false};
  // Whether anything can be bought at all.
  static bool HasStore();

  // A purchase that has been paid for. Until it is consumed (see ConsumePurchase), the app store delivers it
  // again, for example the next time the game is launched.
  struct Purchase {
    std::string TransactionId, ProductId;
    std::string TransactionInfo;  // the store's record, as JSON
    bool Retry = false;           // true if delivered again, not in response to StartPurchase
  };
  enum class ErrorCode { UnknownError, UserCancelled, BillingNotAvailable };
  struct Failure {
    ErrorCode Code = ErrorCode::UnknownError;
    std::string Message, ProductId;
    bool Retry = false;
  };

  BillingFacade();
  ~BillingFacade();

  // Connects to the app store. If an earlier attempt is still pending, only gives up that attempt; the next
  // call then starts a new one.
  void InitializeBilling();
  // These functions can only be called after the connection has been established.
  void QueryInventory(const std::vector<std::string>& productIds);
  void StartPurchase(const std::string& productId, const std::string& payload);
  // Tells the store that the player has received the goods, so that it doesn't deliver the purchase again.
  void ConsumePurchase(const std::string& transactionId);
  // Requests all purchases that were paid for but not consumed.
  void RetryPurchases();

  engine::Signal<bool, const std::string&> OnInitializeResult;  // success, error message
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
