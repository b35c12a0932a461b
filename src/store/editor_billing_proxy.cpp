// A simulated store, for tests and for playing without real payments.
#include "shell/guid.h"
#include "shell/task.h"
#include "store/billing_proxy.h"
#include "store/sales_data.h"

namespace game {
namespace {

void Respond(std::string_view receiver, const StringHelper::Fields& fields) {
  BillingProxy::Deliver(BillingProxy::Name, receiver, StringHelper::ToStringRepresentation(fields));
}

void Log(std::string text) { Respond("NativeCallLog", {std::move(text), "False"}); }

engine::Routine RespondAfter(float seconds, std::string receiver, StringHelper::Fields fields) {
  co_await engine::Seconds(seconds);
  Respond(receiver, fields);
}

void RespondLater(float seconds, std::string receiver, StringHelper::Fields fields) {
  StartTask(RespondAfter(seconds, std::move(receiver), std::move(fields)), LifeTime::App);
}

}  // namespace

void EditorBillingProxy::InitializeBilling() {
  Log("EditiorBillingProxy InitializeBilling. Fake wait: 2s");
  RespondLater(2, "NativeCallInitializeResult", {"True", {}});
}

// Lists the products in the format of BillingProxy::NativeCallQueryInventoryResult. Unknown products get
// invented prices.
void EditorBillingProxy::QueryInventory(const std::vector<std::string>& productIds) {
  Log("EditiorBillingProxy queries inventory. Fake wait: 2s");
  StringHelper::Fields fields = {"True"};
  int inventedPrice = 0;
  for (const std::string& id : productIds) {
    inventedPrice += 10;
    if (const auto price = SalesData::DefaultPriceInDollars(id))
      fields.insert(fields.end(), {"p", "USD", id, *price});
    else
      fields.insert(fields.end(), {"p", "EUR", id, std::to_string(inventedPrice)});
  }
  RespondLater(2, "NativeCallQueryInventoryResult", std::move(fields));
}

void EditorBillingProxy::StartPurchase(const std::string& productId, const std::string& payload) {
  Log("EditiorBillingProxy StartPurchase. Fake wait: 3s");
  RespondLater(3, "NativeCallPurchaseSuccess",
               {NewGuid(), productId, payload, "editorinfo", "signatureInfo", "False"});
}

void EditorBillingProxy::ConsumePurchase(const std::string&) {
  Log("EditiorBillingProxy ConsumePurchase applied.");
}

// Delivers a purchase that the game doesn't know, because a real store may do that, too.
void EditorBillingProxy::RetryPurchases() {
  Log("EditiorBillingProxy RetryPurchases. Fake wait: 3s");
  RespondLater(
      3, "NativeCallPurchaseSuccess",
      {"someOldTransactionId", "someOldProductId", "someOldPayLoad", "editorinfo", "signatureInfo", "True"});
}

}  // namespace game
