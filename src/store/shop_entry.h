// An offer in the shop's list.
#pragma once

#include <functional>
#include <string>

#include "data/offers.h"
#include "data/reward.h"
#include "engine/component.h"

namespace engine {
class BoxCollider;
class Label;
class Sprite;
}  // namespace engine

namespace game {

struct ShopOffer {
  std::string ProductId;
  int Order = 0;  // rank among the bundles, or among the packs; starts at 1
  Rewards Goods;  // coins come first
  bool IsBundle = false;
  int Coins() const { return Goods.front().Amount; }
};

// Base class of the rows for bundles and packs of coins.
class ShopEntry : public engine::Component {
 public:
  using ClickCallback = std::function<void(const ShopOffer&)>;

  void Describe(engine::Fields& fields) override;
  // Shows the latest known price.
  void ShowPrice() const;

  engine::Link<engine::Label> CoinsText, PriceText;
  engine::Link<engine::BoxCollider> Button;

  ShopOffer Offer;

 protected:
  void SetOffer(ShopOffer offer, ClickCallback onClick);

 private:
  ClickCallback _onClick;
};

class CoinsEntry : public ShopEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const CoinData& pack, ClickCallback onClick);

  engine::Link<engine::Sprite> Pile;
};

}  // namespace game
