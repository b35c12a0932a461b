// What stands between the game and a store: all that passes is text.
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
  // The name to which the store's library sends its messages.
  static constexpr std::string_view Name = "BillingProxy-1";
  // Takes a message: who gets it, which of the receivers below, and its fields. Called on the main thread.
  // Messages to others are dropped.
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
  // A text.
  void NativeCallLog(const Fields& fields);
  // Whether it worked, and what went wrong.
  void NativeCallInitializeResult(const Fields& fields);
  // Transaction, product, payload, the store's record (JSON), signature, whether it is handed over again.
  void NativeCallPurchaseSuccess(const Fields& fields);
  // 1 when the player gave up, 2 without a store, else 0, also when the payment is still to come; what went
  // wrong, product, whether it is an older one.
  void NativeCallPurchaseFail(const Fields& fields);
  // Whether it worked; then for each product "p", currency, product and price.
  void NativeCallQueryInventoryResult(const Fields& fields);

  BillingFacade& _facade;
};

// The store's library on the device, whose methods are called by name. It answers by BillingProxy::Deliver.
//   initializeBilling  the game's key in the store, "Google"
//   queryInventory     the products, in the form of StringHelper
//   startPurchase      product and payload, in the same form
//   consumePurchase    the transaction: its goods were given
//   retryPurchases     hands over again what was paid and not consumed
class BillingLibrary {
 public:
  virtual ~BillingLibrary() = default;
  virtual void Call(std::string_view method, const std::vector<std::string>& arguments) = 0;
};

// The store of the device. Without a library for it, every connection fails at once.
class AndroidBillingProxy : public BillingProxy {
 public:
  // Calls a static method of a class that ships with the device's part of the game, with one argument, and
  // gives the object that comes back. This build has none.
  using Classes = std::function<std::shared_ptr<BillingLibrary>(std::string_view className,
                                                                std::string_view method, std::string_view)>;
  static inline engine::PerRun<Classes> DeviceClasses;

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

// A store that approves everything after a few seconds.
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
