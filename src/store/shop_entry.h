// One offer in the list of the shop.
#pragma once

#include <functional>
#include <string>

#include "data/offers.h"
#include "data/reward.h"
#include "engine/component.h"

namespace engine {
class Box;
class Label;
class Sprite;
}  // namespace engine

namespace game {

struct ShopOffer {
  std::string ProductId;
  int Order = 0;  // among its like, from 1
  Rewards Goods;  // the coins first
  bool IsBundle = false;
  int Coins() const { return Goods.front().Amount; }
};

// What bundles and packs of coins have in common.
class ShopEntry : public engine::Component {
 public:
  using Click = std::function<void(const ShopOffer&)>;

  void Describe(engine::Fields& fields) override;
  // Sells the offer, or says that the shop opens later.
  void OnClick() const;
  // The price as it is known now.
  void ShowPrice() const;

  engine::Link<engine::Label> CoinsText, PriceText;
  engine::Link<engine::Box> Button;

  ShopOffer Offer;

 protected:
  void SetOffer(ShopOffer offer, Click onClick);

 private:
  Click _onClick;
};

// A pack of coins.
class CoinsEntry : public ShopEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const CoinData& pack, Click onClick);

  engine::Link<engine::Sprite> Pile;
};

}  // namespace game
