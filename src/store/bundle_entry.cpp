#include "store/bundle_entry.h"

#include <algorithm>
#include <utility>

#include "data/booster_catalogue.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "store/purchased_goods.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {

const engine::Register<BundleEntry> registered{"BundleEntry"};
const engine::Register<BundleBoosterItem> registeredItem{"BundleBoosterItem"};

// By rank: the ribbon, its text style, and the position of the picture.
constexpr struct {
  const char *Ribbon, *Style;
  engine::Vec3 Place;
} looks[] = {{"ui/ribbon_red", "Label on red", {1.83f, -1.6f, 0}},
             {"ui/ribbon_blue", "Label on blue", {1.758f, -1.46f, 0}},
             {"ui/ribbon_green", "Label on green", {1.91f, -1.53f, 0}},
             {"ui/ribbon_purple", "Label on purple", {1.916f, -1.56f, 0}},
             {"ui/ribbon_red", "Label on red", {1.54f, -1.56f, 0}},
             {"ui/ribbon_blue", "Label on blue", {1.528f, -1.56f, 0}}};

// The items are arranged in two columns. If there are more rows than usual, they are scaled down.
constexpr float ColumnWidth = 1.96f, RowHeight = 0.643f;
constexpr int UsualRows = 4;

// In the order of BundlePackage::Badge, starting with Sale.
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
  const bool endless = type == InventoryItemType::UnlimitedLife;
  const std::string number = std::to_string(count);
  ExtraText->SetActive(endless);
  CountText->SetText(endless ? number + "<size=80%>" + engine::Term("hoursStr") + "</size>"
                             : "<size=85%>x</size>" + number);
  Picture->Picture = SharedImageLibrary::GetSpriteByInventoryType(type);
  const BoosterKind* booster = FindBooster(type);
  if (!booster) return;
  Picture->Host().SetPosition(booster->InBundles.Offset);
  Picture->Host().SetScale(booster->InBundles.Scale);
}

void BundleEntry::Describe(engine::Fields& fields) {
  ShopEntry::Describe(fields);
  fields("Ribbon", Ribbon);
  fields("Picture", Picture);
  fields("Badge", Badge);
  fields("TitleText", TitleText);
  fields("BadgeText", BadgeText);
  fields("Toys", Toys);
  fields("Toy", Toy);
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

  for (size_t i = 1; i < Offer.Goods.size(); ++i) AddToy(int(i) - 1, Offer.Goods[i]);  // the coins come first
  Toys->SetScale(std::min(1.f, float(UsualRows) / float(Offer.Goods.size() / 2)));
}

void BundleEntry::AddToy(int place, const Reward& toy) {
  const engine::Vec3 at{float(place % 2) * ColumnWidth, -float(place / 2) * RowHeight, 0};
  Toy->Copy(Toys.Get(), at).Get<BundleBoosterItem>()->SetContent(toy.Type, toy.Amount);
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
