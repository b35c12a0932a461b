// Adapters between the game and an app store's billing library. All messages are strings.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "store/billing_facade.h"
#include "store/string_helper.h"

namespace game {

class BillingProxy : public engine::Object, public engine::SingleInstance<BillingProxy> {
 public:
  // Name of the object to which the billing library sends its messages.
  static constexpr std::string_view Name = "BillingProxy-1";
  // Passes a message from the billing library to the game. Has to be called on the main thread. `name`: the
  // object to which the message is addressed; `receiver`: name of one of the NativeCall functions below;
  // `message`: the fields for that function, encoded by StringHelper. Ignores the message if `name` isn't
  // `Name` or `receiver` is unknown.
  static void Deliver(std::string_view name, std::string_view receiver, std::string_view message);

  explicit BillingProxy(BillingFacade& facade) : _facade(facade) {}
  virtual void InitializeBilling() = 0;
  virtual void QueryInventory(const std::vector<std::string>& productIds) = 0;
  virtual void StartPurchase(const std::string& productId, const std::string& payload) = 0;
  virtual void ConsumePurchase(const std::string& transactionId) = 0;
  virtual void RetryPurchases() = 0;

 private:
  using Fields = StringHelper::Fields;
  struct Receiver;
  static const Receiver receivers[];
  // Logs a message from the billing library. The first field is the text.
  void NativeCallLog(const Fields& fields);
  // Called when the connection is ready or has failed. Fields: success, error message.
  void NativeCallInitializeResult(const Fields& fields);
  // Called when a purchase has been paid for. Fields: transaction, product, payload, the store's record
  // (JSON), signature, and whether this is a repeated delivery.
  void NativeCallPurchaseSuccess(const Fields& fields);
  // Called when a purchase has failed. Fields: error code, error message, product, and whether this is about
  // an older purchase. Error codes: 1 if the player has cancelled, 2 if there is no store, and 0 for anything
  // else, including pending payments.
  void NativeCallPurchaseFail(const Fields& fields);
  // Called when the store has sent its products. The first field is whether the request succeeded. Each
  // product follows as four fields: the letter "p", currency, product id and price.
  void NativeCallQueryInventoryResult(const Fields& fields);

  BillingFacade& _facade;
};

// Interface to the app store's billing library on the device. Its methods are called by name. It responds by
// calling BillingProxy::Deliver. The methods and their arguments:
//   initializeBilling  the game's key for the store; the name of the store, which is "Google"
//   queryInventory     the product ids, encoded by StringHelper
//   startPurchase      product id and payload, encoded by StringHelper
//   consumePurchase    id of the transaction whose goods the player has received
//   retryPurchases     none; all purchases that were paid for but not consumed are delivered again
class BillingLibrary {
 public:
  virtual ~BillingLibrary() = default;
  virtual void Call(std::string_view method, const std::vector<std::string>& arguments) = 0;
};

// Connects the game to the device's app store through a BillingLibrary. If there is no library,
// InitializeBilling immediately reports a failure.
class AndroidBillingProxy : public BillingProxy {
 public:
  // Creates the BillingLibrary. The arguments tell device-specific code which static method to call: its
  // class, its name, and the argument to pass.
  using Factory = std::function<std::shared_ptr<BillingLibrary>(std::string_view className,
                                                                std::string_view method, std::string_view)>;
  static inline engine::PerRun<Factory> LibraryFactory;

  using BillingProxy::BillingProxy;
  void InitializeBilling() override;
  void QueryInventory(const std::vector<std::string>& productIds) override;
  void StartPurchase(const std::string& productId, const std::string& payload) override;
  void ConsumePurchase(const std::string& transactionId) override;
  void RetryPurchases() override;

 private:
  void Call(std::string_view method, const std::vector<std::string>& arguments);

  std::shared_ptr<BillingLibrary> _nativeProxy;
};

// A simulated store that approves everything after a few seconds.
class EditorBillingProxy : public BillingProxy {
 public:
  using BillingProxy::BillingProxy;
  void InitializeBilling() override;
  void QueryInventory(const std::vector<std::string>& productIds) override;
  void StartPurchase(const std::string& productId, const std::string& payload) override;
  void ConsumePurchase(const std::string& transactionId) override;
  void RetryPurchases() override;
};

}  // namespace game
