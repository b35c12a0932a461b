// The shop that opens when the player doesn't have enough coins.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <utility>

#include "engine/math.h"
#include "ui/simple_dialog.h"

namespace engine {
class Sprite;
}

namespace game {

enum class InventoryItemType : int;
class BundleContent;
enum class PurchaseResult;
struct ShopOffer;

// The shop as a full-screen dialog. Small dialogs in front of the offers show the result of a purchase, one
// at a time.
class BundleShopDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnStart() override;
  void PlayDialogInAnimation() override;
  // Fits the shop to the screen. Called whenever the size of the dialog has changed.
  void SetDialogBounds() override;
  void OnDialogClosed() override;
  // If a small dialog is open in front of the offers, closes only that dialog. If not, closes the shop. Also
  // called by the back key.
  void Close() override;
  bool CanCloseOnBlackPanelTouch() const override { return false; }

  // Opens the shop for a player who needs `missing` more coins. When the shop closes, the previous dialog
  // returns. If no offer has enough coins, shows a message instead. `triggerReason`: see BuyCoinsDialog.
  static void OpenFor(int missing, std::string triggerReason);
  // Leaves out offers with fewer coins than `needed`. Call this right after showing the dialog.
  void DoNotDisplayUnder(int needed);
  // `buyResourcesClosed` is called when the shop closes. Its first argument is Coins if the player has bought
  // something, and None if not. The second is whether they have bought a bundle.
  void AfterCloseDo(std::function<void(InventoryItemType, bool)> buyResourcesClosed) {
    _onClosed = std::move(buyResourcesClosed);
  }

  engine::Link<SimpleDialog> PurchaseFailDialog, PurchaseSuccesDialog, NoConnectionDialog;
  engine::Link<BundleContent> CurrentBundleContent;
  engine::Link<engine::Node> Dark;  // overlay behind the result dialogs; one unit in width and height
  engine::Link<engine::Node> Top;
  engine::Link<engine::Sprite> Header;

 private:
  std::array<engine::Link<SimpleDialog>, 3> ResultDialogs() const;
  void FitHeader(float notchHeight);
  void FitOffers(engine::Vec2 size, float notchHeight);
  void AfterPurchaseCompleted(const ShopOffer& offer, PurchaseResult result);
  void ShowDialog(SimpleDialog& dialog);
  void Lock();
  void Unlock();
  // Called by the buttons of the dialogs that show the result of a purchase. CloseDialog returns to the shop,
  // CloseAll leaves it.
  void CloseDialog();
  void CloseAll();

  std::string _reason = "Store";
  std::function<void(InventoryItemType, bool)> _onClosed;
  engine::Ref<SimpleDialog> _activeDialog;
  bool _bought = false, _bundlePurchase = false;
};

}  // namespace game
