#include "store/shop_entry.h"

#include <algorithm>
#include <utility>

#include "engine/collider.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "store/purchased_goods.h"
#include "store/tessary_billing_helper.h"
#include "ui/time_to_read.h"

namespace game {
namespace {

const engine::Register<CoinsEntry> registered{"CoinsEntry"};

}  // namespace

void ShopEntry::Describe(engine::Fields& fields) {
  fields("CoinsText", CoinsText);
  fields("PriceText", PriceText);
  fields("Button", Button);
  fields.Action("OnClick", [this] { _onClick(Offer); });
}

void ShopEntry::SetOffer(ShopOffer offer, ClickCallback onClick) {
  Offer = std::move(offer);
  _onClick = std::move(onClick);
  CoinsText->SetText(engine::Format("{0:n0}", Offer.Coins()));
  ShowPrice();
}

void ShopEntry::ShowPrice() const {
  const std::string price = TessaryBillingHelper::PriceToShow(Offer.ProductId);
  if (price == PriceText->Text()) return;
  PriceText->SetText(price);
  Button->Host().Get<TimeToRead>()->Restart();
}

void CoinsEntry::Describe(engine::Fields& fields) {
  ShopEntry::Describe(fields);
  fields("Pile", Pile);
}

void CoinsEntry::SetContent(const CoinData& pack, ClickCallback onClick) {
  SetOffer({pack.PackageName, pack.No, GoodsOf(pack)}, std::move(onClick));
  Pile->Picture = engine::Picture("ui/coins_" + std::to_string(std::clamp(pack.No, 1, 6)));
}

}  // namespace game
