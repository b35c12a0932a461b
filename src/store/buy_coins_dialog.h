// The coin store, which sells up to six packs of coins for real money.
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

// Sells the packs of SalesData::Coins, one in each row. Players who have paid before see the largest pack
// first.
class BuyCoinsDialog : public SimpleDialog {
 public:
  // Reasons why a shop was opened, as reported to analytics.
  static constexpr const char *STORE = "Store", *TEAM_CREATE = "TeamCreate";
  // Return the reason for opening a shop when the player can't afford extra moves, or another item. `egoId`:
  // how often the player has been offered extra moves in this level, including this time.
  static std::string EgoIdToTriggerReason(int egoId);
  static std::string InventoryItemTypeToTriggerReason(InventoryItemType type);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;

  // Call this right after showing the dialog. `buyResourcesClosed` gets Coins if the player has bought some,
  // otherwise None.
  void AfterCloseDo(std::function<void(InventoryItemType)> buyResourcesClosed) {
    _onClosed = std::move(buyResourcesClosed);
  }
  // Leaves out the smallest or the two smallest packs if they have fewer coins than `needed`.
  void DoNotDisplayUnder(int needed);
  void BuyButtonClicked(size_t index);

  engine::Link<engine::Node> Rows;
  engine::Link<engine::Sprite> LeftPanel, RightPanel;
  // Parts of each row, starting with the smallest pack.
  std::vector<engine::Link<engine::Node>> RowLines, UnlimitedBanners;
  std::vector<engine::Link<engine::Label>> CoinsText, UnlimitedHoursText, CostsText;

 private:
  void ReverseRowsIfNeeded();
  void ShowPacks();
  void ShowPrices();
  void Shrink(size_t rows);
  void AfterPurchaseCompleted(PurchaseResult result);

  std::vector<CoinData> _packs;  // stays the same even if the game server changes its offers
  std::function<void(InventoryItemType)> _onClosed;
  bool _reverseOrdered = false, _purchasing = false, _bought = false;
};

}  // namespace game
