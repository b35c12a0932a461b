// Sells boosters, or a full set of lives, for coins.
#pragma once

#include <functional>

#include "data/offers.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;

class BuyResourcesDialog : public SimpleDialog {
 public:
  // Receives the type of the bought item, or None.
  using ClosedCallback = std::function<void(InventoryItemType)>;

  // Offers boosters of this type for sale.
  static void Show(InventoryItemType booster, ClosedCallback onClosed);

  void Describe(engine::Fields& fields) override;
  void OnDialogClosed() override;

  // Sets what the dialog sells. Call this right after showing the dialog.
  void SetResourceItem(InventoryItemType itemType, Package package, ClosedCallback onClosed);
  // Buys the package. If the player doesn't have enough coins, offers coins for sale.
  void AddResources();

  engine::Link<engine::Sprite> InventoryItemImage;
  engine::Link<engine::Label> TitleText, ContentText, BuyCountText, CostText, ButtonText;
  // Maximum number of lives. Shown on the heart if the dialog sells lives.
  engine::Link<engine::Label> MaxLifeText;

 private:
  void OfferLives();
  bool TryPurchase();  // returns false if the player can't afford it
  void ApplySelectedPackage();

  InventoryItemType _itemType{};
  Package _package;
  ClosedCallback _onClosed;
  bool _itemsAdded = false;
};

}  // namespace game
