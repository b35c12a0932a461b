// The brush that paints one piece in another colour.
#include "board/cell.h"
#include "board/fall_manager.h"
#include "data/inventory_item_type.h"
#include "engine/tween.h"
#include "items/item.h"
#include "items/item_abilities.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "play/paint_brush_dialog.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

class PaintBrushUse : public BoosterUse {
  bool Accepts(const Item& item) const override { return item.CanBeExplodedByBooster() && item.CanBePaint(); }
  bool HitsItems() const override { return false; }
  engine::Routine Use(Target cell) override;

  MatchType _color = MatchType::None;  // chosen by the player
};

const RegisterBoosterUse<PaintBrushUse> registered{InventoryItemType::PaintBrush};

void Paint(const Cell& cell, MatchType color) {
  if (!cell.HasItem() || !cell.CurrentItem()->CanBePaint()) return;
  if (auto* item = dynamic_cast<ICanBePaint*>(cell.CurrentItem())) item->Paint(color);
}

engine::Routine PaintBrushUse::Use(Target cell) {
  auto* dialogs = DialogManager::Instance();
  const engine::Ref<PaintBrushDialog> dialog =
      dialogs ? dialogs->ShowDialog<PaintBrushDialog>("PaintBrushDialog") : nullptr;
  _color = MatchType::None;
  co_await engine::Until([this, dialog] {
    if (dialog) _color = dialog->GetSelectedMatchType();  // read before the dialog is destroyed
    return !dialog || dialog->IsCloseHappened();
  });
  if (_color == MatchType::None || !cell->HasItem()) {
    _manager->SwitchToGamePlay();
    co_return;
  }
  if (!SpendOrCancel()) co_return;
  const engine::Hold fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  co_await engine::NextFrame();
  engine::Node& brush = ToolNode("PaintBrush");
  brush.SetWorldPosition(ToolNode("Start").WorldPosition());
  brush.SetActive(true);
  co_await engine::MoveToWorld(brush, cell->GetFrozenPosition(), 0.2f).SetEase(engine::Ease::OutSine);
  brush.SetActive(false);
  Paint(*cell, _color);
  co_await engine::NextFrame();
  _manager->SwitchToGamePlay();
}

}  // namespace
}  // namespace game
