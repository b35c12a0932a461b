// The shop over a game that lacks coins.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "ui/simple_dialog.h"

namespace engine {
class Sprite;
}

namespace game {

enum class InventoryItemType : int;
class BundleContent;
struct ShopOffer;

// Fills the screen. How a purchase ended is told by small dialogs of its own, one at a time.
class BundleShopDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnStart() override;
  void PlayDialogInAnimation() override;
  // Each time it has got its size: fits it to the screen.
  void SetDialogBounds() override;
  void OnDialogClosed() override;
  // The back key takes away the small dialog in front of the offers first.
  void Close() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  // Opens it for a player who lacks that many coins; what he wanted them for comes back when it closes. Where
  // he can't buy any, he reads that he has too few. The reason is one of BuyCoinsDialog.
  static void OpenFor(int missing, std::string triggerReason);
  // Both are called by the opener right after the dialog is shown. The first one leaves out what holds fewer
  // coins than that. The action gets Coins when something was bought, else None, and whether it was a bundle.
  void DoNotDisplayUnder(int needed);
  void AfterCloseDo(std::function<void(InventoryItemType, bool)> buyResourcesClosed) {
    _onClosed = std::move(buyResourcesClosed);
  }

  void StartPurchase(const ShopOffer& offer);

  engine::Link<SimpleDialog> PurchaseFailDialog, PurchaseSuccesDialog, NoConnectionDialog;
  engine::Link<BundleContent> CurrentBundleContent;
  engine::Link<engine::Node> Dark;  // behind the small dialogs; one unit wide and high
  engine::Link<engine::Node> Top;
  engine::Link<engine::Sprite> Header;

 private:
  void ShowDialog(SimpleDialog& dialog);
  void Lock();
  void Unlock();
  // The small dialogs' buttons: back to the shop, or out of it.
  void CloseDialog();
  void CloseAll();

  std::string _reason = "Store";
  std::function<void(InventoryItemType, bool)> _onClosed;
  engine::Ref<SimpleDialog> _activeDialog;
  bool _purchasing = false, _bought = false, _bundlePurchase = false;
};

}  // namespace game
