// A special item that can be chosen for a level.
#pragma once

#include "engine/component.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;
class BoosterSelectDialog;

// Shows a special item and the number of these items that the player has. A tap selects or deselects the
// item. If the player has none, a tap offers some for sale.
class PrelevelDialogBooster : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  void Init(InventoryItemType type, bool locked, BoosterSelectDialog& parent);
  void UpdateBoosterCounts();
  void SwitchBoosterStatus();

  InventoryItemType Type() const { return _type; }
  bool IsSelected() const;

  engine::Link<engine::Node> Free, Lock;  // one of them is shown
  engine::Link<engine::Sprite> ButtonBack, Icon;
  // Number of items that the player has, and the tick that replaces it while the item is selected.
  engine::Link<engine::Node> Count, CheckBox;
  engine::Link<engine::Label> CountText;

 private:
  void Select(bool selected);
  void OfferMore();
  void OnNotEnoughDialogClosed();

  InventoryItemType _type{};
  int _count = 0;
  bool _locked = false;
  engine::Ref<BoosterSelectDialog> _parent;
};

}  // namespace game
