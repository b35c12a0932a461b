// Thanks the player for a purchase.
#pragma once

#include <functional>
#include <utility>

#include "ui/simple_dialog.h"

namespace game {

enum class InventoryItemType : int;

class PurchaseSuccessDialog : public SimpleDialog {
 public:
  // Sets the bought item. Call this right after showing the dialog. `onComplete` is called with the item when
  // the dialog has closed.
  void Init(InventoryItemType itemType, std::function<void(InventoryItemType)> onComplete) {
    _itemType = itemType;
    _onComplete = std::move(onComplete);
  }
  void PlayDialogInAnimation() override;
  void OnDialogClosed() override;

 private:
  InventoryItemType _itemType{};
  std::function<void(InventoryItemType)> _onComplete;
};

}  // namespace game
