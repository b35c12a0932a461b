// The shop page of the map.
#pragma once

#include "engine/component.h"

namespace game {

class BundleContent;
class HeldCoins;
enum class PurchaseResult;
struct ShopOffer;

// Shows the offers, and the result of each purchase. Bought coins fly to the coin counter.
class BundleShopPage : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  engine::Link<BundleContent> CurrentBundleContent;

 private:
  void AfterPurchaseCompleted(const ShopOffer& offer, PurchaseResult result, HeldCoins coins);
};

// Fits the shop's page to the screen.
class ShopPage : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<engine::Node> BackgroundImage, LeftMaskBackground;  // one unit in width and height
  engine::Link<BundleShopPage> BundleContainer;

 private:
  void ChangeBackGroundSize();
  void SetScrollColliderSize(float width);

  bool _isPrepared = false;
};

}  // namespace game
