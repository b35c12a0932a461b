// The coin store: six packs for money.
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
enum class PurchaseEnd;

// Its rows show the packs of SalesData::Coins. Players who have paid before see the largest on top.
class BuyCoinsDialog : public SimpleDialog {
 public:
  // Why a shop is open, as reports tell it.
  static constexpr const char *STORE = "Store", *TEAM_CREATE = "TeamCreate";
  // For the offers of more moves in a level, counted from 1; and for what else is sold for coins.
  static std::string EgoIdToTriggerReason(int egoId);
  static std::string InventoryItemTypeToTriggerReason(InventoryItemType type);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;

  // Called by the opener right after the dialog is shown. The action gets Coins when some were bought, else
  // None.
  void AfterCloseDo(std::function<void(InventoryItemType)> buyResourcesClosed) {
    _onClosed = std::move(buyResourcesClosed);
  }
  // Leaves out one or two of the smallest packs when they hold fewer coins than that.
  void DoNotDisplayUnder(int needed);
  void BuyButtonClicked(size_t index);

  engine::Link<engine::Node> Rows;
  engine::Link<engine::Sprite> LeftPanel, RightPanel;
  // Of each row, the smallest pack first.
  std::vector<engine::Link<engine::Node>> RowLines, UnlimitedBanners;
  std::vector<engine::Link<engine::Label>> CoinsText, UnlimitedHoursText, CostsText;

 private:
  void ReverseRowsIfNeeded();
  void ShowPacks();
  void ShowPrices();
  void Shrink(size_t rows);
  void AfterPurchaseCompleted(PurchaseEnd end);

  std::vector<CoinData> _packs;  // of the rows, also when the game server changes its offers meanwhile
  std::function<void(InventoryItemType)> _onClosed;
  bool _reverseOrdered = false, _purchasing = false, _bought = false;
};

}  // namespace game
