// Row for a bundle in the shop's list.
#pragma once

#include "store/shop_entry.h"

namespace engine {
class Template;
}

namespace game {

// A type of item in a bundle, with its amount.
class BundleBoosterItem : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  // `count`: number of items, or hours of unlimited lives.
  void SetContent(InventoryItemType type, int count);

  engine::Link<engine::Sprite> Picture;
  engine::Link<engine::Label> CountText;
  engine::Link<engine::Node> ExtraText;  // symbol for unlimited lives
};

class BundleEntry : public ShopEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const BundlePackage& bundle, ClickCallback onClick);

  engine::Link<engine::Sprite> Ribbon, Picture, Badge;
  engine::Link<engine::Label> TitleText, BadgeText;
  engine::Link<engine::Node> Items;  // parent of the items, at the position of the upper left one
  const engine::Template* ItemPrefab = nullptr;

 private:
  void AddItem(int index, const Reward& item);
  void ShowBadge(BundlePackage::Badge kind);
};

}  // namespace game
