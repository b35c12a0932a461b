// Simulates the app store of a phone for tests.
#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <string>
#include <vector>

#include "engine/loop.h"
#include "store/billing_proxy.h"

namespace game {

// Simulated app store, which responds at once. Create it before the game starts its billing. Records payments
// and consumed purchases in a file, so that they are still known after the game has been killed.
class DeviceStore {
 public:
  explicit DeviceStore(std::filesystem::path file) : _file(std::move(file)) {
    AndroidBillingProxy::LibraryFactory = [this](auto, auto, std::string_view receiver) {
      return std::make_shared<Library>(*this, std::string(receiver));
    };
  }

  // Returns the transactions that are paid but not consumed yet, with their products.
  std::map<std::string, std::string> UnconsumedPurchases() const {
    std::map<std::string, std::string> paid;
    std::ifstream lines(_file);
    for (std::string action, id, product; lines >> action >> id >> product;) {
      if (action == "paid")
        paid.emplace(id, product);
      else
        paid.erase(id);
    }
    return paid;
  }
  // Returns the total number of payments, including those before the game was killed.
  int Payments() const {
    int count = 0;
    std::ifstream lines(_file);
    for (std::string line; std::getline(lines, line);) count += line.starts_with("paid");
    return count;
  }
  // Records a payment of which the game isn't notified. `id`: the transaction.
  void Pay(const std::string& id, const std::string& product) { Record("paid", id, product); }
  // Notifies the game that a purchase has been paid for. `retry`: whether this is a repeated delivery.
  void DeliverPurchase(const std::string& id, const std::string& product, bool retry) {
    Notify("NativeCallPurchaseSuccess",
           {id, product, "", R"({"orderId": "GPA.1"})", "", retry ? "True" : "False"});
  }
  // Sends the game any message from the store. `receiver`: a NativeCall function of BillingProxy, which also
  // describes the fields.
  void Notify(std::string_view receiver, const StringHelper::Fields& fields) {
    BillingProxy::Deliver(BillingProxy::Name, receiver, StringHelper::ToStringRepresentation(fields));
  }

  bool CanConnect = true;                                // if false, connecting fails
  bool IsSilent = false;                                 // never responds
  bool DeliversPurchases = true;                         // if false, new purchases wait for DeliverPurchase
  std::string ProductPrefix = "net.quintera.brisklet.";  // prefix of the product ids that it lists
  std::vector<std::string> Calls;        // methods that the game has called, such as "startPurchase"
  std::function<void()> OnPaid = [] {};  // called after a payment, before the game is notified

 private:
  struct Library : BillingLibrary {
    Library(DeviceStore& store, std::string receiver) : Store(store), Receiver(std::move(receiver)) {}
    void Call(std::string_view method, const std::vector<std::string>& arguments) override {
      Store.Calls.emplace_back(method);
      if (Receiver == BillingProxy::Name && !Store.IsSilent) Store.Respond(method, arguments);
    }
    DeviceStore& Store;
    const std::string Receiver;
  };

  void Record(const char* action, const std::string& id, const std::string& product) {
    std::ofstream(_file, std::ios::app) << action << ' ' << id << ' ' << product << std::endl;
  }

  void Respond(std::string_view method, const std::vector<std::string>& arguments) {
    if (method == "initializeBilling")
      return Notify("NativeCallInitializeResult", {CanConnect ? "True" : "False", {}});
    if (method == "consumePurchase") return Record("consumed", arguments[0], "-");
    if (method == "retryPurchases") {
      for (const auto& [id, product] : UnconsumedPurchases()) DeliverPurchase(id, product, true);
      return;
    }
    const auto fields = StringHelper::ToObjectsFromStringRepresentation(arguments[0]);
    if (method == "queryInventory") return List(fields);
    const std::string id = "transaction" + std::to_string(Payments() + 1);
    Pay(id, *fields[0]);
    OnPaid();
    if (DeliversPurchases) DeliverPurchase(id, *fields[0], false);
  }

  void List(const StringHelper::Fields& ids) {
    StringHelper::Fields response = {"True"};
    for (const auto& id : ids)
      if (id->starts_with(ProductPrefix)) response.insert(response.end(), {"p", "EUR", id, "1.99"});
    Notify("NativeCallQueryInventoryResult", response);
  }

  const std::filesystem::path _file;
};

}  // namespace game
