// The list of offers in the shop: bundles, followed by packs of coins.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "store/shop_entry.h"
#include "store/tessary_billing_helper.h"

namespace engine {
class Template;
}

namespace game {

class VerticalScrollController;

// Scrolling list of the shop's offers. Players who have already bought a bundle see the largest bundle first.
// The smallest one isn't offered to them.
class BundleContent : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Callbacks to the page or dialog that shows the list.
  struct PurchaseCallbacks {
    std::function<void()> OnOffline;  // there is no connection, so no purchase has started
    std::function<void()> OnStarted = [] {};
    // Called when the loading screen has disappeared. The list stays disabled until EnableColliders is
    // called.
    std::function<void(const ShopOffer& offer, PurchaseResult result, HeldCoins coins)> OnCompleted;
  };
  // `reason`: why the shop is open (see BuyCoinsDialog).
  void Init(std::string reason, PurchaseCallbacks callbacks);
  // Leaves out offers with fewer coins than `needed`. Call this before Prepare.
  void DontDisplayUnder(int needed) { _needed = needed; }
  // Creates a row for each offer that currently suits the player. The rows are created again after each
  // purchase, and stay hidden until ShowInitialEntries or ShowAllOffers is called.
  void Prepare();
  // Shows a few offers that suit the player, and a button that shows all offers.
  void ShowInitialEntries();
  void ShowAllOffers(bool animated);

  // Whether any offer contains at least this many coins. Always false without an app store.
  static bool HasOfferFor(int coins);

  // Disable and enable the offers' buttons and the scrolling of the list.
  void DisableColliders() { SetCollidersEnabled(false); }
  void EnableColliders() { SetCollidersEnabled(true); }

  const engine::Template* BundleEntryPrefab = nullptr;
  const engine::Template* CoinEntryPrefab = nullptr;
  float CoinsHeight = 1.35f;  // distance between two packs of coins
  engine::Link<game::VerticalScrollController> ScrollController;
  // Button that shows all offers. The offers' buttons copy its Node::Tag, which determines whether they react
  // while a dialog is open (see SpriteButtonListener).
  engine::Link<engine::Node> MoreOffersButton;

 private:
  using Entries = std::vector<engine::Ref<ShopEntry>>;

  template <class Entry, class Offer>
  void AddEntry(Entries& entries, const engine::Template& prefab, const Offer& offer);
  void ShowPrices();
  // Called when the player taps an offer.
  void StartPurchase(const ShopOffer& offer);
  void SetCollidersEnabled(bool enabled);
  // Moves an offer to the position `y`. `slides`: whether it slides in from the right.
  static void Place(ShopEntry& entry, float y, bool slides, float delay);

  std::string _reason;
  PurchaseCallbacks _callbacks;
  int _needed = 0;
  Entries _bundles, _packs;  // in the order of the list
  bool _isPrepared = false, _showsAll = false, _isLocked = false;
};

}  // namespace game
