#include "store/bundle_entry.h"

#include <algorithm>
#include <utility>

#include "data/inventory_item_type.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/texts.h"
#include "store/purchased_goods.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

using enum InventoryItemType;

const engine::Register<BundleEntry> registered{"BundleEntry"};
const engine::Register<BundleBoosterItem> registeredItem{"BundleBoosterItem"};

// By rank: the ribbon, the style of its words, and where the picture stands.
constexpr struct {
  const char *Ribbon, *Style;
  engine::Vec3 Place;
} looks[] = {{"ui/ribbon_red", "Label on red", {1.83f, -1.6f, 0}},
             {"ui/ribbon_blue", "Label on blue", {1.758f, -1.46f, 0}},
             {"ui/ribbon_green", "Label on green", {1.91f, -1.53f, 0}},
             {"ui/ribbon_purple", "Label on purple", {1.916f, -1.56f, 0}},
             {"ui/ribbon_red", "Label on red", {1.54f, -1.56f, 0}},
             {"ui/ribbon_blue", "Label on blue", {1.528f, -1.56f, 0}}};

// How each kind stands on its plate.
constexpr struct {
  InventoryItemType Type;
  engine::Vec3 Place;
  float Scale;
} boosters[] = {{UnlimitedLife, {-0.63f, 0.057f, 0}, 0.374f}, {Rocket, {-0.63f, -0.025f, 0}, 0.31f},
                {DiscoBall, {-0.64f, 0.012f, 0}, 0.32f},      {Bomb, {-0.58f, -0.003f, 0}, 0.33f},
                {BoxingGlove, {-0.63f, 0, 0}, 0.41f},         {Hammer, {-0.63f, -0.021f, 0}, 0.34f},
                {Anvil, {-0.56f, -0.022f, 0}, 0.31f},         {Dice, {-0.6f, -0.01f, 0}, 0.3f}};

// In the order of BundlePackage::Badge, from Sale on.
constexpr struct {
  const char *Term, *Picture, *Style;
  float Percent;
} badges[] = {{"Badge_Sale", "ui/seal_red", "Small on red", 121},
              {"Badge_MostPopular", "ui/seal_red", "Small on red", 86},
              {"Badge_Best", "ui/seal_purple", "Small on purple", 89}};

void SetStyle(engine::Label& label, const char* name) {
  if (const auto style = engine::TextStyle::Find(name)) label.SetStyle(*style);
}

}  // namespace

void BundleBoosterItem::Describe(engine::Fields& fields) {
  fields("Picture", Picture);
  fields("CountText", CountText);
  fields("ExtraText", ExtraText);
}

void BundleBoosterItem::SetContent(InventoryItemType type, int count) {
  const bool endless = type == UnlimitedLife;
  const std::string number = std::to_string(count);
  ExtraText->SetActive(endless);
  CountText->SetText(endless ? number + "<size=80%>" + engine::Term("hoursStr") + "</size>"
                             : "<size=80%>×</size>" + number);
  Picture->Picture = SharedImageLibrary::GetSpriteByInventoryType(type);
  const auto* look = std::ranges::find(boosters, type, [](const auto& booster) { return booster.Type; });
  if (look == std::end(boosters)) return;
  Picture->Host().SetPosition(look->Place);
  Picture->Host().SetScale(look->Scale);
}

void BundleEntry::Describe(engine::Fields& fields) {
  ShopEntry::Describe(fields);
  fields("Ribbon", Ribbon);
  fields("Picture", Picture);
  fields("Badge", Badge);
  fields("TitleText", TitleText);
  fields("BadgeText", BadgeText);
  fields("BoosterItems", BoosterItems);
}

void BundleEntry::SetContent(const BundlePackage& bundle, Click onClick) {
  SetOffer({bundle.BundleId, bundle.Order, GoodsOf(bundle), true}, std::move(onClick));
  const std::string rank = std::to_string(bundle.Order);
  const auto& look = looks[std::clamp(bundle.Order, 1, 6) - 1];
  TitleText->SetTerm("Bundle_" + rank);
  SetStyle(*TitleText, look.Style);
  Ribbon->Picture = engine::Picture(look.Ribbon);
  Picture->Picture = engine::Picture("ui/shop_bundle_" + rank);
  Picture->Host().SetPosition(look.Place);
  ShowBadge(bundle.CurrentBadge);

  const Rewards& goods = Offer.Goods;  // the coins first
  for (size_t i = 0; i < BoosterItems.size(); ++i) {
    const bool filled = i + 1 < goods.size();
    BoosterItems[i]->Host().SetActive(filled);
    if (filled) BoosterItems[i]->SetContent(goods[i + 1].Type, goods[i + 1].Amount);
  }
}

void BundleEntry::ShowBadge(BundlePackage::Badge badge) {
  Badge->Host().SetActive(badge != BundlePackage::Badge::None);
  if (badge == BundlePackage::Badge::None) return;
  const auto& look = badges[int(badge) - 1];
  Badge->Picture = engine::Picture(look.Picture);
  SetStyle(*BadgeText, look.Style);
  BadgeText->Percent = look.Percent;
  BadgeText->SetTerm(look.Term);
}

}  // namespace game
