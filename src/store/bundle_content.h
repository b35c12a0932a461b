// The list of all that the shop sells: bundles, then packs of coins.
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

// Players who bought a bundle before are shown larger ones, the largest on top, and no bundle for beginners.
class BundleContent : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // What an offer does when it is sold.
  void Init(ShopEntry::Click buy) { _buy = std::move(buy); }
  // Leaves out what holds fewer coins than that.
  void DontDisplayUnder(int needed) { _needed = needed; }
  // Makes the rows, for the player as he is now; they are made anew after each purchase. They are shown by
  // one of the next two.
  void Prepare();
  // A few that fit the player, and a button for the others.
  void ShowInitialEntries();
  void ShowAllOffers(bool animated);

  // Whether the player can buy so many coins at once: without a store, nobody can.
  static bool Sells(int coins);

  // Asks the store for its prices, unless it has told them.
  static void AskForPrices();

  // Lets the player buy an offer behind the loading screen. `reason` is one of BuyCoinsDialog.
  static void Buy(const ShopOffer& offer, const std::string& reason, TessaryBillingHelper::Ended ended);

  // Locks the list and all that can be touched on it.
  void DisableColliders() { SwitchColliders(false); }
  void EnableColliders() { SwitchColliders(true); }

  const engine::Template* BundleEntryPrefab = nullptr;
  const engine::Template* CoinEntryPrefab = nullptr;
  float CoinsHeight = 1.35f;  // from one pack of coins to the next
  engine::Link<game::VerticalScrollController> ScrollController;
  // Offers take its tag: the one for buttons of the scene, or of a dialog.
  engine::Link<engine::Node> MoreOffersButton;

 private:
  using Entries = std::vector<engine::Ref<ShopEntry>>;

  template <class Entry, class Offer>
  void AddEntry(Entries& entries, const engine::Template& prefab, const Offer& offer);
  void ShowPrices();
  void SwitchColliders(bool enabled);
  // Puts an offer to that height; sliding, it comes from the right.
  static void Place(ShopEntry& entry, float y, bool slides, float delay);

  ShopEntry::Click _buy;
  int _needed = 0;
  Entries _bundles, _packs;  // in the order in which they stand in the list
  bool _isPrepared = false, _showsAll = false, _isLocked = false;
};

}  // namespace game
