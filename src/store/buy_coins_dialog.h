// A dialog with packs of coins, and the reasons for opening a shop that are reported to analytics.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "data/offers.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;
enum class PurchaseResult;

// Sells the packs of SalesData::Coins for real money, one per row. Players who have paid before see the
// largest pack first. Currently never opened: the game opens BundleShopDialog instead.
class BuyCoinsDialog : public SimpleDialog {
 public:
  // Reasons why a shop was opened, as reported to analytics.
  static constexpr const char *STORE = "Store", *TEAM_CREATE = "TeamCreate";
  // Returns the string to report to analytics when a shop opens because the player can't afford extra moves.
  // `egoId`: how often they have been offered extra moves in this attempt at the level, including this time.
  static std::string EgoIdToTriggerReason(int egoId);
  // Returns the string to report to analytics when a shop opens because the player can't afford this item.
  static std::string InventoryItemTypeToTriggerReason(InventoryItemType type);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;

  // Call this right after showing the dialog. `buyResourcesClosed` gets Coins if the player has bought some,
  // otherwise None.
  void AfterCloseDo(std::function<void(InventoryItemType)> buyResourcesClosed) {
    _onClosed = std::move(buyResourcesClosed);
  }
  // Hides packs with fewer coins than `needed`, but at most the two smallest packs.
  void DoNotDisplayUnder(int needed);
  void BuyButtonClicked(size_t index);

  engine::Link<engine::Node> Rows;
  engine::Link<engine::Sprite> LeftPanel, RightPanel;
  // Each list has one entry per row, starting with the row of the smallest pack.
  std::vector<engine::Link<engine::Node>> RowLines, UnlimitedBanners;
  std::vector<engine::Link<engine::Label>> CoinsText, UnlimitedHoursText, CostsText;

 private:
  void ReverseRowsIfNeeded();
  void ShowPacks();
  void ShowPrices();
  void Shrink(size_t hiddenRows);
  void AfterPurchaseCompleted(PurchaseResult result);

  std::vector<CoinData> _packs;  // stays the same even if the game server changes its offers
  std::function<void(InventoryItemType)> _onClosed;
  bool _reverseOrdered = false, _purchasing = false, _bought = false;
};

}  // namespace game
