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

// Styles of the bundles by rank: the ribbon, its text style, and the position of the picture.
constexpr struct {
  const char *Ribbon, *TextStyle;
  engine::Vec3 PicturePosition;
} rankStyles[] = {{"ui/ribbon_red", "Label on red", {1.83f, -1.6f, 0}},
                  {"ui/ribbon_blue", "Label on blue", {1.758f, -1.46f, 0}},
                  {"ui/ribbon_green", "Label on green", {1.91f, -1.53f, 0}},
                  {"ui/ribbon_purple", "Label on purple", {1.916f, -1.56f, 0}},
                  {"ui/ribbon_red", "Label on red", {1.54f, -1.56f, 0}},
                  {"ui/ribbon_blue", "Label on blue", {1.528f, -1.56f, 0}}};

// The items are arranged in two columns. If there are more than FullSizeRows rows, they are scaled down.
constexpr float ColumnWidth = 1.96f, RowHeight = 0.643f;
constexpr int FullSizeRows = 4;

// Styles of the badges, in the order of BundlePackage::Badge, starting with Sale.
constexpr struct {
  const char *Term, *Picture, *TextStyle;
  float TextPercent;
} badgeStyles[] = {{"Badge_Sale", "ui/seal_red", "Small on red", 121},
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
  const bool isUnlimitedLife = type == InventoryItemType::UnlimitedLife;
  ExtraText->SetActive(isUnlimitedLife);
  if (isUnlimitedLife)
    CountText->SetText(std::to_string(count) + "<size=80%>" + engine::Term("hoursStr") + "</size>");
  else
    CountText->SetText("<size=85%>x</size>" + std::to_string(count));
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
  fields("Items", Items);
  fields("ItemPrefab", ItemPrefab);
}

void BundleEntry::SetContent(const BundlePackage& bundle, ClickCallback onClick) {
  SetOffer({.ProductId = bundle.BundleId, .Order = bundle.Order, .Goods = GoodsOf(bundle), .IsBundle = true},
           std::move(onClick));
  const int rank = std::clamp(bundle.Order, 1, int(std::size(rankStyles)));
  const auto& style = rankStyles[rank - 1];
  TitleText->SetTerm("Bundle_" + std::to_string(rank));
  SetStyle(*TitleText, style.TextStyle);
  Ribbon->Picture = engine::Picture(style.Ribbon);
  Picture->Picture = engine::Picture("ui/shop_bundle_" + std::to_string(rank));
  Picture->Host().SetPosition(style.PicturePosition);
  ShowBadge(bundle.CurrentBadge);

  const Rewards& goods = Offer.Goods;  // starts with the coins, which aren't shown as an item
  for (size_t i = 1; i < goods.size(); ++i) AddItem(int(i) - 1, goods[i]);
  const size_t itemCount = goods.size() - 1, rows = (itemCount + 1) / 2;  // two items in each row
  Items->SetScale(std::min(1.f, float(FullSizeRows) / float(rows)));
}

void BundleEntry::AddItem(int index, const Reward& item) {
  const engine::Vec3 at{float(index % 2) * ColumnWidth, -float(index / 2) * RowHeight, 0};
  ItemPrefab->Instantiate(Items.Get(), at).Get<BundleBoosterItem>()->SetContent(item.Type, item.Amount);
}

void BundleEntry::ShowBadge(BundlePackage::Badge kind) {
  Badge->Host().SetActive(kind != BundlePackage::Badge::None);
  if (kind == BundlePackage::Badge::None) return;
  const auto& style = badgeStyles[int(kind) - 1];
  Badge->Picture = engine::Picture(style.Picture);
  SetStyle(*BadgeText, style.TextStyle);
  BadgeText->Percent = style.TextPercent;
  BadgeText->SetTerm(style.Term);
}

}  // namespace game
