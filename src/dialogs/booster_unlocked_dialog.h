// Shows a booster that the player has just unlocked.
#pragma once

#include <functional>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;

class BoosterUnlockedDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void PlayDialogInAnimation() override;
  void OnDialogClosed() override;

  // Sets the unlocked booster. Call this right after showing the dialog.
  void SetResourceItem(InventoryItemType itemType, std::function<void()> onClose);

  engine::Link<engine::Sprite> InventoryItemImage;
  engine::Link<engine::Label> TitleText, DescriptionText;

 private:
  std::function<void()> _onClose;
};

}  // namespace game
